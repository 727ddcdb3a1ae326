/*
 * Bundles the runtimes of the chosen models, serves the built site and drives its object viewer in
 * a headless browser, one model after another. Node hands fonts and runtimes to the page as
 * base64; openViewer turns them into blob addresses and leaves tell, show and failures on the
 * window, through which visit then works. All models share that one page, so each visit empties
 * the failures it collected. A fault is printed and sets the exit code, but the tour goes on.
 */
import { mkdir, writeFile } from 'node:fs/promises';
import { chromium, type Page } from '@playwright/test';
import { preview } from 'vite';
import { effectiveTools } from '../../shared/object-library-tools';
import type { ModelSettings, ObjectModel, ObjectTool, ToolValue } from '../../shared/object-registry';
import { OBJECT_MODELS } from '../../shared/object-registry-data';
import type { FromViewer, ToViewer, ViewerAction } from '../../shared/protocol/object-viewer';
import { findChromium } from '../chromium';
import { FONTS, fontPath, readFont } from './fonts';
import { bundleRuntime } from './runtime';

// Opens prepared objects in the built viewer, changes all of their settings and runs each of their commands:
// all of them, or those whose id begins with an argument. Their pictures go to .cache/tour.
//   npm run build && npx tsx tools/objects/tour.ts atelier-seats atelier-tables-04

const SIZE = { width: 320, height: 240 };
const FOLDER = '.cache/tour';
/** An empty backdrop has less contrast than this. */
const BACKDROP = 60;

declare global {
  interface Window {
    resourceUrls: Record<string, string>;
    /** What failed since it was last asked. */
    failures: string[];
    tell(action: ViewerAction): void;
    /** Settles once the object is shown, or can't be. */
    show(id: string, values: ModelSettings, allowedModelIds: string[]): Promise<void>;
  }
}

const wanted = process.argv.slice(2);
/**
 * Without arguments the filter keeps every model.
 */
const models = OBJECT_MODELS.filter(
  ({ id }) => !wanted.length || wanted.some((start) => id.startsWith(start)),
);
const files: Record<string, string> = {};
for (const font of FONTS) files[fontPath(font)] = (await readFont(font)).toString('base64');
// The set bundles a collection once, however many of its models are toured.
for (const collection of new Set(models.map((model) => model.collection)))
  files[`runtime/${collection}.js`] = Buffer.from(await bundleRuntime(collection)).toString('base64');

/** Stands in for the application around the viewer. */
async function openViewer(files: Record<string, string>) {
  // The function is sent to the page as source text, so it can use only its argument and what the
  // browser offers, not the constants or imports of this module.
  window.resourceUrls = {};
  for (const [path, data] of Object.entries(files)) {
    const type = path.endsWith('.js') ? 'text/javascript' : 'font/ttf';
    const bytes = await (await fetch(`data:${type};base64,${data}`)).blob();
    window.resourceUrls[path] = URL.createObjectURL(bytes);
  }
  const frame = document.createElement('iframe');
  frame.style.cssText = 'position: fixed; inset: 0; width: 100%; height: 100%; border: 0';
  // The listener is in place as soon as hear returns, and it removes itself after the first
  // message that fits.
  const hear = (isAnswer: (message: FromViewer) => boolean) =>
    new Promise<void>((resolve) => {
      const listen = ({ data }: MessageEvent<FromViewer>) => {
        if (!isAnswer(data)) return;
        removeEventListener('message', listen);
        resolve();
      };
      addEventListener('message', listen);
    });
  window.failures = [];
  addEventListener('message', ({ data }: MessageEvent<FromViewer>) => {
    if (data.type === 'error') window.failures.push(`${data.action ?? 'configure'}: ${data.message}`);
  });
  window.tell = (action) => {
    const message: ToViewer = { source: 'korvane-object-preview', ...action };
    frame.contentWindow!.postMessage(message, location.origin);
  };
  let requestId = 0;
  // The answer is compared with the latest number, not with the one of its own call, so await each
  // show before starting the next.
  window.show = (id, values, allowedModelIds) => {
    requestId++;
    const { resourceUrls } = window;
    const item = { id };
    window.tell({
      type: 'configure',
      requestId,
      role: 'player',
      item,
      values,
      allowedModelIds,
      resourceUrls,
    });
    // Listening after sending is early enough, because posted messages arrive only in a later
    // task. An error that carries an action belongs to a command and must not settle the
    // configuration.
    return hear(
      (message) =>
        message.requestId === requestId &&
        (message.type === 'configured' || (message.type === 'error' && !message.action)),
    );
  };
  // Listen before the frame gets its address, or the ready message could pass unheard.
  const ready = hear(({ type }) => type === 'ready');
  frame.src = '/studios/object-preview.html';
  document.body.append(frame);
  await ready;
}

/** Another value that the tool allows. */
function otherValue({ type, min = 0, max = 1, choices = [] }: ObjectTool, value: ToolValue): ToolValue {
  if (type === 'boolean') return !value;
  // With a range of 0 to 10, a value of 4 becomes 10 and a value of 10 becomes 0.
  if (type === 'number') return value === max ? min : max;
  if (type === 'color') return '#3366cc';
  // A list whose only choice is the current value leaves it unchanged.
  return choices.find((choice) => choice.value !== value)?.value ?? value;
}

/** How far the colours of the picture lie apart; a blank one has none. */
async function contrast(page: Page): Promise<number> {
  // The canvas is shrunk to 64 by 48 and only green, the second of four bytes per pixel, is
  // compared. Greens from 20 to 200 give 180, well above BACKDROP; a single flat colour gives 0.
  return page.evaluate(() => {
    const drawn = document.querySelector('iframe')!.contentDocument!.querySelector('canvas')!;
    const small = document.createElement('canvas');
    [small.width, small.height] = [64, 48];
    const ink = small.getContext('2d')!;
    ink.drawImage(drawn, 0, 0, 64, 48);
    const { data } = ink.getImageData(0, 0, 64, 48);
    const greens = Array.from({ length: 64 * 48 }, (_, index) => data[index * 4 + 1]!);
    return Math.max(...greens) - Math.min(...greens);
  });
}

/**
 * Every model is allowed, even when the arguments narrow the tour.
 */
const allowedIds = OBJECT_MODELS.map(({ id }) => id);

async function visit(page: Page, model: ObjectModel): Promise<string[]> {
  const show = (values: ModelSettings) =>
    page.evaluate(([id, values, allowed]) => window.show(id, values, allowed), [
      model.id,
      values,
      allowedIds,
    ] as const);

  // Empty values show the object as it comes; the picture is taken from this state, before any
  // setting changes.
  await show({});
  await page.waitForTimeout(300);
  await writeFile(`${FOLDER}/${model.id}.png`, await page.screenshot());
  const isBlank = (await contrast(page)) < BACKDROP;
  const changed = Object.entries(model.configSchema).map(([key, tool]) => [
    key,
    otherValue(tool, tool.default),
  ]);
  await show(Object.fromEntries(changed));
  const tools = Object.entries(effectiveTools(model));
  await page.evaluate(
    (keys) => {
      for (const key of keys) window.tell({ type: 'command', key });
    },
    tools.filter(([, { type }]) => type === 'command').map(([key]) => key),
  );
  // Answered after all of the commands.
  await show({});
  // Splicing takes the failures out of the page, so the next model starts with none.
  const failures = await page.evaluate(() => window.failures.splice(0));
  return isBlank ? ['the picture is blank', ...failures] : failures;
}

await mkdir(FOLDER, { recursive: true });
const server = await preview({ preview: { port: 0 }, logLevel: 'silent' });
const browser = await chromium.launch({
  executablePath: findChromium(),
  args: ['--use-angle=swiftshader', '--enable-unsafe-swiftshader', '--ignore-gpu-blocklist'],
});
try {
  const page = await browser.newPage({ viewport: SIZE });
  // tsx marks inner functions with a helper that the page does not have.
  await page.addInitScript('globalThis.__name = (named) => named');
  const heard: string[] = [];
  page.on('pageerror', (error) => heard.push(String(error)));
  page.on('console', (message) => message.type() === 'error' && heard.push(message.text()));
  const address = server.resolvedUrls!.local[0]!;
  // The surrounding page is made up on the server's own origin, which lets contrast reach into the
  // frame and lets the viewer load the blob addresses.
  await page.route(`${address}around`, (route) =>
    route.fulfill({ contentType: 'text/html', body: '<!doctype html><title>Tour</title>' }),
  );
  await page.goto(`${address}around`);
  await page.evaluate(openViewer, files);
  for (const model of models) {
    const start = Date.now();
    // The visit is awaited before heard is emptied, so errors during it count for this model.
    // Those from opening the viewer fall to the first one.
    const faults = [...(await visit(page, model)), ...heard.splice(0)];
    if (faults.length) process.exitCode = 1;
    console.log(model.id, `${Date.now() - start} ms`, ...(faults.length ? faults : ['ok']));
  }
} finally {
  await browser.close();
  await server.close();
}
