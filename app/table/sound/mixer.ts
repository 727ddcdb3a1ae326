import { bounded } from '../../../shared/values';
import { setVoiceLevel } from '../../core/voice-level';
import { type AudioName, loadAudioData } from './data';

export interface AudioSettings {
  sound: boolean;
  /** Volumes from 0 to 1. */
  volume: number;
  ambience: boolean;
  ambienceVolume: number;
  soundMood?: string;
  voiceChatVolume?: number;
}

export interface Graph {
  context: AudioContext;
  effects: GainNode;
  decoded: Map<AudioName, Promise<AudioBuffer>>;
}

export interface AmbiencePlayer {
  name: AudioName;
  /** Share in the cross-fade, on its way from one value to another. */
  mix: number;
  from: number;
  to: number;
  /** Where in the loop the next start goes on, in seconds. */
  offset: number;
  startedAt: number;
  source?: AudioBufferSourceNode;
  gain?: GainNode;
  graph?: Graph;
  /** Counts the starts, so that an older one that was still loading gives up. */
  request: number;
  loading: boolean;
  /** Plays the file itself where the platform has no audio graph. */
  audio?: HTMLAudioElement;
}

export const mixer = {
  settings: { sound: false, volume: 0, ambience: false, ambienceVolume: 0 } as AudioSettings,
  /** Browsers refuse sound before the player has touched the page. */
  unlocked: false,
  capturing: false,
  remoteSpeaking: false,
  /** Counts the pauses: what was asked for before one must not be heard after it. */
  epoch: 0,
  players: new Map<AudioName, AmbiencePlayer>(),
};

let graph: Graph | undefined;

export const hasGraphs = () => 'AudioContext' in globalThis;

export const level = (value: unknown) => bounded(value, 0, 1, 0);

const isDucking = () => mixer.capturing || mixer.remoteSpeaking;

export const isAudible = () => mixer.unlocked && mixer.settings.sound && !document.hidden;

export const effectsLevel = () => level(mixer.settings.volume) * (isDucking() ? 0.28 : 1);

const ambienceLevel = ({ mix }: AmbiencePlayer) =>
  mixer.settings.sound && mixer.settings.ambience
    ? level(level(mixer.settings.ambienceVolume) * mix * (isDucking() ? 0.12 : 1))
    : 0;

function makeGraph(): Graph {
  // At the ambiences' own rate: decoding to another one would leave a click where the loop starts again.
  const context = new AudioContext({ latencyHint: 'interactive', sampleRate: 32_000 });
  const limiter = new DynamicsCompressorNode(context, {
    threshold: -14,
    knee: 16,
    ratio: 4,
    attack: 0.004,
    release: 0.16,
  });
  const effects = new GainNode(context, { gain: mixer.settings.sound ? effectsLevel() : 0 });
  effects.connect(limiter).connect(context.destination);
  return { context, effects, decoded: new Map() };
}

/** The page's one graph, unless the platform has closed it. */
export const openGraph = () => (graph?.context.state === 'closed' ? undefined : graph);

/** Time for the page to answer a press, and to show that. */
const ANSWERED = 50;
/** Who presses longer than this waits for something else than a click. */
const LONGEST_CLICK = 400;

let coming: Promise<Graph | undefined> | undefined;
let begin = () => {};
let waiting: ReturnType<typeof setTimeout> | undefined;

/** The graph is made when first needed, but not at once: that may hold the page up for a quarter of a second. */
export const readyGraph = (): Promise<Graph | undefined> =>
  openGraph() ? Promise.resolve(graph) : (coming ??= makeWhenAnswered());

async function makeWhenAnswered() {
  await new Promise<void>((resolve) => {
    begin = resolve;
    answerFirst();
  });
  coming = undefined;
  try {
    graph = makeGraph();
  } catch {
    graph = undefined;
  }
  return graph;
}

/** Puts the making of the graph off until the press that goes on now has been answered. */
export function answerFirst(isDown = false): void {
  clearTimeout(waiting);
  // Some browsers let sound begin only in what a press has called, or in a timer that it has set.
  waiting = setTimeout(() => begin(), isDown ? LONGEST_CLICK : ANSWERED);
}

export const isRunning = (used: Graph) => used === graph && used.context.state === 'running';

/** A sound is decoded once; a failure is forgotten, so that the next request tries again. */
function decoded({ context, decoded: cache }: Graph, name: AudioName) {
  let buffer = cache.get(name);
  if (!buffer) {
    buffer = loadAudioData(name).then((bytes) => context.decodeAudioData(bytes));
    buffer.catch(() => cache.delete(name));
    cache.set(name, buffer);
  }
  return buffer;
}

export async function readySound(used: Graph, name: AudioName) {
  const [buffer] = await Promise.all([
    decoded(used, name),
    used.context.state === 'running' ? undefined : used.context.resume(),
  ]);
  return buffer;
}

export function setLevels() {
  const approach = (gain: GainNode, value: number) =>
    gain.gain.setTargetAtTime(value, gain.context.currentTime, isDucking() ? 0.04 : 0.22);
  if (graph) approach(graph.effects, mixer.settings.sound ? effectsLevel() : 0);
  for (const player of mixer.players.values()) {
    if (player.gain) approach(player.gain, ambienceLevel(player));
    if (player.audio) player.audio.volume = ambienceLevel(player);
  }
  const voices = document.querySelectorAll<HTMLMediaElement>(
    '#remote-audio :is(audio, video), .social-panel :is(audio, video)',
  );
  for (const voice of voices) setVoiceLevel(voice, mixer.settings.voiceChatVolume);
}
