// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import type { SoundSystem } from '../../core/sound';

// The name of a sound serves as its data, passes through `decodeAudioData` and so tells in `heard`
// which sound was started.
vi.mock('./data', () => ({ loadAudioData: async (name: string) => name, wavAddress: String }));

/** What the loudspeaker would get: each started source with its sound, until it stops. */
const heard: { name: string; loop: boolean; offset: number; gain: Gain; pan?: number }[] = [];

/**
 * Remembers the one node it leads to; options such as `pan` become plain properties, which
 * `Source.start` reads down the chain.
 */
class Stage {
  next?: Stage;
  constructor(
    readonly context: object,
    options: object = {},
  ) {
    Object.assign(this, options);
  }
  connect(next: Stage) {
    this.next = next;
    return next;
  }
  disconnect() {}
}
class Gain extends Stage {
  gain: { value: number; setTargetAtTime(value: number): void };
  constructor(context: object, { gain }: { gain: number }) {
    super(context);
    // The target holds at once, without a glide, so a level can be read right after the event that
    // changed it.
    this.gain = { value: gain, setTargetAtTime: (value) => (this.gain.value = value) };
  }
}
class Source extends Stage {
  buffer!: { name: string; duration: number };
  loop = false;
  onended?: () => void;
  entry?: (typeof heard)[number];
  constructor(context: object, options: object) {
    super(context);
    // Not left to `super`: the field initialisers run after it and would set `loop` back to false.
    Object.assign(this, options);
  }
  start(_when = 0, offset = 0) {
    const gain = this.next as Gain;
    const pan = (gain.next as { pan?: number }).pan;
    heard.push((this.entry = { name: this.buffer.name, loop: this.loop, offset, gain, pan }));
  }
  stop() {
    heard.splice(heard.indexOf(this.entry!), 1);
    this.onended?.();
  }
}
class Context {
  static made = 0;
  constructor() {
    Context.made++;
  }
  state = 'running';
  destination = new Stage(this);
  get currentTime() {
    return performance.now() / 1000;
  }
  decodeAudioData = async (name: string) => ({ name, duration: 50 });
  resume = async () => void (this.state = 'running');
  suspend = async () => void (this.state = 'suspended');
}
Object.assign(globalThis, {
  AudioContext: Context,
  GainNode: Gain,
  AudioBufferSourceNode: Source,
  DynamicsCompressorNode: Stage,
  StereoPannerNode: Stage,
});

const settings = { sound: true, volume: 0.5, ambience: true, ambienceVolume: 0.4, soundMood: 'classic' };
/**
 * Imported only once the audio classes above are global; `rest` keeps the other exports, so that
 * the type check covers them too.
 */
const { gameSound, configureAudio, syncAmbience, ...rest } = await import('./play');
({ gameSound, configureAudio, syncAmbience, ...rest }) satisfies SoundSystem;

const names = () => heard.map(({ name }) => name);
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);
const press = (event = 'pointerdown') => document.dispatchEvent(new Event(event));
const show = (hidden: boolean) => {
  Object.defineProperty(document, 'hidden', { value: hidden, configurable: true });
  document.dispatchEvent(new Event('visibilitychange'));
};

vi.useFakeTimers({
  toFake: ['performance', 'requestAnimationFrame', 'cancelAnimationFrame', 'setTimeout', 'clearTimeout'],
});

// The module keeps its state from test to test. Two seconds let fades and spacing run out; then
// the effects are struck off, since none ends by itself here, while looping music still plays and
// stays listed.
beforeEach(async () => {
  await pass(2000);
  heard.splice(0, heard.length, ...heard.filter(({ loop }) => loop));
});

test('keeps silent until the first press, answers that, and then sounds', async () => {
  configureAudio(settings);
  gameSound('play');
  // Lost, as no press has come yet, but its key is used up all the same: the repeat after the
  // press stays silent.
  gameSound('zobra', { eventKey: 'before' });
  await pass(500);
  expect(names()).toEqual([]);
  press();
  await pass(80);
  press('pointerup');
  gameSound('shuffle');
  gameSound('zobra', { eventKey: 'before' });
  await pass(20);
  // 100 ms after the first press there is still no audio context; by 150 ms both sounds have
  // started.
  expect(Context.made).toBe(0);
  await pass(50);
  expect(names().toSorted()).toEqual(['menu-festival', 'shuffle']);
});

test('music that the player turns on waits for no other download', async () => {
  configureAudio({ ...settings, ambience: false });
  // This promise never settles, so only the switch from off to on, which `configureAudio` answers
  // with `askForMusic`, can bring the music.
  rest.playMusicAfter(new Promise(() => {}));
  await pass(100);
  expect(names()).toEqual([]);
  configureAudio(settings);
  await pass(100);
  expect(names()).toEqual(['menu-festival']);
});

// Without an event key, only the time between the two decides. A classic tap is dropped after 30
// ms and heard after 50; a calm one is still dropped after 150.
test.each([
  ['tap', 'classic', 30, 1],
  ['tap', 'classic', 50, 2],
  ['tap', 'calm', 150, 1],
  ['message', 'festive', 500, 1],
  ['message', 'festive', 750, 2],
] as const)(
  '%s twice in the mood %s, %i ms apart, is heard %i times',
  async (kind, soundMood, gap, times) => {
    configureAudio({ ...settings, ambience: false, soundMood });
    gameSound(kind);
    await pass(gap);
    gameSound(kind);
    await pass(10);
    expect(names()).toEqual(Array(times).fill(kind));
  },
);

test('an event is heard once, and never late', async () => {
  configureAudio({ ...settings, ambience: false });
  gameSound('ace', { eventKey: 'a', pan: 1.2 });
  gameSound('ace', { eventKey: 'a' });
  configureAudio({ ...settings, sound: false });
  // Asked for while the sound is off, yet key `b` is spent: the same event stays silent once the
  // sound is back.
  gameSound('zobra', { eventKey: 'b' });
  configureAudio({ ...settings, ambience: false });
  gameSound('zobra', { eventKey: 'b' });
  await pass(10);
  expect(heard.map(({ name, pan }) => [name, pan])).toEqual([['ace', 0.8]]);
});

test('the ambience follows the screen and goes on where it stopped', async () => {
  configureAudio(settings);
  syncAmbience('home');
  await pass(10_000);
  // The start position plus the ten seconds played. The upper bound below leaves 1.1 s more, as
  // the music may run on during the cross-fade.
  const stoppedAt = heard[0]!.offset + 10;
  syncAmbience('game');
  await pass(300);
  expect(names()).toEqual(['menu-festival', 'game-reflection']);
  await pass(700);
  expect(names()).toEqual(['game-reflection']);
  syncAmbience('home');
  await pass(1000);
  expect(names()).toEqual(['menu-festival']);
  expect(heard[0]!.offset).toBeGreaterThanOrEqual(stoppedAt);
  expect(heard[0]!.offset).toBeLessThan(stoppedAt + 1.1);
});

test('speech at the table lowers everything else', async () => {
  configureAudio(settings);
  gameSound('turn', { eventKey: 'duck' });
  await pass(10);
  // The music comes first because it has been looping since the test before.
  const [music, effect] = heard;
  const bus = () => (effect!.gain.next!.next as Gain).gain.value;
  window.dispatchEvent(new CustomEvent('korvane-capture', { detail: true }));
  expect([bus(), music!.gain.gain.value]).toEqual([0.5 * 0.28, 0.4 * 0.12]);
  window.dispatchEvent(new CustomEvent('korvane-capture', { detail: false }));
  expect([bus(), music!.gain.gain.value]).toEqual([0.5, 0.4]);
});

test('a hidden page is silent, also for a sound that was still loading', async () => {
  configureAudio(settings);
  gameSound('success', { eventKey: 'hide' });
  // The sound is still loading and has no entry in `heard` yet; it must not start later, nor when
  // the page is shown again.
  show(true);
  await pass(5000);
  expect(names()).toEqual([]);
  show(false);
  await pass(10);
  expect(names()).toEqual(['menu-festival']);
});

test('who spares the line hears music once they turn it on', async () => {
  // `resetModules` brings a second copy of the module, but the listeners of the first stay on the
  // document; with its sound off they start nothing.
  configureAudio({ ...settings, sound: false });
  vi.resetModules();
  const page = await import('./play');
  Object.assign(navigator, { connection: { saveData: true } });
  page.configureAudio(settings);
  press();
  page.syncAmbience('game');
  page.gameSound('turn');
  await pass(200);
  expect(names()).toEqual(['turn']);
  // The first settings don't count as turning music on, since `hadMusic` was undefined then; going
  // off and on again does, and outweighs `saveData`.
  page.configureAudio({ ...settings, ambience: false });
  page.configureAudio(settings);
  await pass(200);
  expect(names()).toEqual(['turn', 'game-reflection']);
});
