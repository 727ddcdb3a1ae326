// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { fill } from '../../kit/fill';
import { createGameFullscreenController } from './full-screen';

interface Device {
  agent?: string;
  platform?: string;
  touches?: number;
  /** Runs without browser bars. */
  installed?: boolean;
  isNative?: boolean;
  /**
   * Stands for three browsers: with true the request method is there and allowed, with false it is
   * there but blocked, and when left out there is no request method at all.
   */
  enabled?: boolean;
}

/** The table's toggle on a device that can or can't fill its screen; `answer` is what the browser says to it. */
function toggleOn({ agent = 'Chrome', platform = '', touches = 0, installed, isNative, enabled }: Device) {
  const page = document.implementation.createHTMLDocument();
  // Both do nothing until the controller has called `request`, which puts the working ones here. A
  // test therefore has to toggle before it answers.
  const answer = { grant: () => {}, refuse: () => {} };
  const request = vi.fn(
    () =>
      new Promise<void>((resolve, reject) => {
        // The element is set before the promise resolves, because the controller looks at it again
        // right afterwards. No fullscreenchange event is fired, so that last look alone updates
        // the button.
        answer.grant = () => {
          Object.assign(page, { fullscreenElement: page.documentElement });
          resolve();
        };
        answer.refuse = () => reject(new Error('not allowed'));
      }),
  );
  const leave = vi.fn(async () => void Object.assign(page, { fullscreenElement: null }));
  Object.assign(page, { fullscreenElement: null, fullscreenEnabled: enabled, exitFullscreen: leave });
  Object.assign(page.documentElement, { requestFullscreen: enabled === undefined ? undefined : request });
  const windowRef = {
    navigator: { userAgent: agent, platform, maxTouchPoints: touches },
    // Gives the same answer to every query, whatever display mode is asked for.
    matchMedia: () => ({ matches: Boolean(installed) }),
  } as unknown as Window;
  const notify = vi.fn();
  const showHelp = vi.fn();
  const controller = createGameFullscreenController({
    documentRef: page,
    windowRef,
    isNative: () => Boolean(isNative),
    notify,
    showHelp,
  });
  fill(page.body, controller.html());
  // Null in the Android shell, where html() is empty; state() can't be called then.
  const button = page.querySelector('button')!;
  const state = () => [button.title, button.getAttribute('aria-pressed'), button.disabled];
  return { page, controller, button, state, answer, request, leave, notify, showHelp };
}

/**
 * Has no CriOS in it, so the help names Safari; the second row below adds it to get Chrome.
 */
const IPHONE = 'Mozilla/5.0 (iPhone; CPU iPhone OS 18_0 like Mac OS X)';

// A row holds the device, the title, the pressed state and the part of the help that matters. The
// iPad is told by its 5 touches, more than the 1 that a MacIntel may have. The installed
// application could use the request method too, but displayMode tests for an installed page first.
test.each<[string, Device, string, string, object]>([
  [
    'an iPhone',
    { agent: IPHONE },
    'Options d’affichage plein écran',
    'false',
    { kind: 'ios', browser: 'safari' },
  ],
  [
    'Chrome on an iPhone',
    { agent: `${IPHONE} CriOS/130` },
    'Options d’affichage plein écran',
    'false',
    { kind: 'ios', browser: 'chrome' },
  ],
  [
    'an iPad',
    { platform: 'MacIntel', touches: 5 },
    'Options d’affichage plein écran',
    'false',
    { kind: 'ios' },
  ],
  [
    'an installed application',
    { installed: true, enabled: true },
    'Mode application déjà actif',
    'true',
    { kind: 'standalone' },
  ],
  [
    'a page that may not',
    { enabled: false },
    'Options d’affichage plein écran',
    'false',
    { kind: 'unsupported', reason: 'blocked' },
  ],
  [
    'an old browser',
    {},
    'Options d’affichage plein écran',
    'false',
    { kind: 'unsupported', reason: 'unavailable' },
  ],
])('%s explains what it can’t do', (_, device, title, pressed, help) => {
  const { button, state, request, showHelp } = toggleOn(device);
  expect(state()).toEqual([title, pressed, false]);
  button.click();
  // Can follow the click directly, since toggle explains before it awaits anything.
  expect(showHelp).toHaveBeenCalledExactlyOnceWith(expect.objectContaining(help));
  expect(request).not.toHaveBeenCalled();
});

test('the toggle enters and leaves full screen, one request at a time', async () => {
  const { page, button, state, answer, request, leave } = toggleOn({ enabled: true });
  const dispatcher = vi.fn();
  // Listens on the document in the bubbling phase. The controller catches the click there while
  // capturing and stops it, so this one must stay silent.
  page.addEventListener('click', dispatcher);
  button.click();
  // The first click has disabled the button before the browser answers, so this one must not ask
  // again.
  button.click();
  expect(request).toHaveBeenCalledExactlyOnceWith({ navigationUI: 'hide' });
  expect(state()).toEqual(['Passer le jeu en plein écran', 'false', true]);
  answer.grant();
  await vi.waitFor(() => expect(state()).toEqual(['Quitter le plein écran', 'true', false]));

  button.click();
  await vi.waitFor(() => expect(state()).toEqual(['Passer le jeu en plein écran', 'false', false]));
  expect(leave).toHaveBeenCalledOnce();
  expect(dispatcher).not.toHaveBeenCalled();
});

test('a refusal is told, and the toggle is as before', async () => {
  const { controller, answer, notify, state } = toggleOn({ enabled: true });
  // Throws to show that a failing message neither rejects toggle nor leaves the button disabled.
  notify.mockImplementation(() => {
    throw new Error('no toast');
  });
  // toggle runs as far as the request before it first waits, so the refusal on the next line is
  // already the working one.
  const toggled = controller.toggle();
  answer.refuse();
  expect(await toggled).toBe(false);
  const told = 'Le navigateur n’a pas autorisé le plein écran. Vous pouvez continuer la partie.';
  expect(notify).toHaveBeenCalledExactlyOnceWith(told);
  expect(state()).toEqual(['Passer le jeu en plein écran', 'false', false]);
});

test('the Android shell has no toggle, and a controller that is done hides its own', () => {
  expect(toggleOn({ isNative: true, enabled: true }).button).toBeNull();
  const { controller, button, request } = toggleOn({ enabled: true });
  controller.dispose();
  // dispose only takes the listeners away; it is this call that hides the button already drawn.
  controller.sync();
  button.click();
  expect([button.hidden, String(controller.html()), request.mock.calls]).toEqual([true, '', []]);
});
