/*
 * Plays the short effects of the game. gameSound decides whether an effect is heard at all, works
 * out its gain and speed, and passes it to the audio graph or, without one, to a plain audio
 * element. It returns at once, and a failure to play stays silent. Loading on the graph takes
 * time, so playOnGraph asks again afterwards whether the sound still fits. Sources that have
 * started are kept in a set until they end, so that stopEffects can reach them.
 */
import { clamp } from '../../../shared/values';
import { type AudioName, wavAddress } from './data';
import { type SoundKind, soundOf } from './kinds';
import {
  effectsLevel,
  hasGraphs,
  isAudible,
  isRunning,
  mixer,
  readyGraph,
  readySound,
  setLevels,
} from './mixer';

interface SoundOptions {
  /** From -1, left, to 1, right. */
  pan?: number;
  /** An effect with a key is heard at most once. */
  eventKey?: string;
}

interface Effect {
  name: AudioName;
  gain: number;
  rate: number;
  pan: number;
}

/** Later than this, an effect would belong to nothing that is still on the screen. */
const TOO_LATE = 1000;
const KEYS_KEPT = 400;
/**
 * Taken in turn, these give speeds of 0.982, 1, 1.015 and 1, so that a repeated effect doesn't
 * sound quite the same each time.
 */
const DETUNING = [-0.018, 0, 0.015, 0];
const INTENSITY: Record<string, number> = { calm: 0.68, festive: 1 };

const playing = new Set<AudioBufferSourceNode>();
const usedKeys = new Set<string>();
const lastPlayed = new Map<string, number>();
let serial = 0;

function isFirstUse(key: string) {
  if (usedKeys.has(key)) return false;
  usedKeys.add(key);
  // A set keeps its order of insertion, so the first value is the oldest. The 401st key pushes out
  // the first, which from then on would count as new.
  if (usedKeys.size > KEYS_KEPT) usedKeys.delete(usedKeys.values().next().value!);
  return true;
}

function shortestGap(kind: string) {
  if (kind === 'message') return 700;
  // In milliseconds: the calm mood thins out quick repetitions four times as much.
  return mixer.settings.soundMood === 'calm' ? 180 : 45;
}

export function gameSound(kind: SoundKind = 'tap', { pan = 0, eventKey = '' }: SoundOptions = {}): void {
  // The key is spent even in silence: a missed event must not be heard later.
  if (eventKey && !isFirstUse(eventKey)) return;
  if (!isAudible()) return;
  const now = performance.now();
  // An effect with a key has passed its own test and skips the gap, but its time is still noted
  // and can hold back a keyless one of the same kind. A kind not yet played counts as infinitely
  // long ago.
  if (!eventKey && now - (lastPlayed.get(kind) ?? Number.NEGATIVE_INFINITY) < shortestGap(kind)) return;
  lastPlayed.set(kind, now);
  const [name, base] = soundOf(kind);
  // A tap has a base of 0.42: calm makes it about 0.29, festive leaves it at 0.42, and any other
  // mood gives about 0.36.
  const gain = base * (INTENSITY[mixer.settings.soundMood ?? ''] ?? 0.85);
  const effect = { name, gain, rate: 1 + DETUNING[serial++ % DETUNING.length]!, pan };
  if (hasGraphs()) playOnGraph(effect, now).catch(() => {});
  else playFile(effect);
}

async function playOnGraph({ name, gain, rate, pan }: Effect, askedAt: number) {
  const { epoch } = mixer;
  const graph = await readyGraph();
  if (!graph) return;
  const buffer = await readySound(graph, name);
  // A pause raises the epoch, so an effect asked for before it is dropped even if it loads within
  // the second.
  const isLate = epoch !== mixer.epoch || performance.now() - askedAt > TOO_LATE;
  if (isLate || !isAudible() || !isRunning(graph)) return;
  setLevels();
  const { context } = graph;
  const source = new AudioBufferSourceNode(context, { buffer, playbackRate: rate });
  const stages: AudioNode[] = [source, new GainNode(context, { gain })];
  if ('StereoPannerNode' in globalThis)
    stages.push(new StereoPannerNode(context, { pan: clamp(pan, -0.8, 0.8) }));
  stages.push(graph.effects);
  // connect returns the node it was given, so this links the stages in order: source, gain, panner
  // where there is one, and the shared effects node.
  stages.reduce((from, to) => from.connect(to));
  playing.add(source);
  source.onended = () => {
    playing.delete(source);
    // The last stage is shared by all effects and must stay connected.
    for (const stage of stages.slice(0, -1)) stage.disconnect();
  };
  source.start();
}

function playFile({ name, gain, rate }: Effect) {
  const audio = new Audio(wavAddress(name));
  // There is no shared gain node here, so the general level goes into the volume. Neither factor
  // exceeds 1, which keeps the product in the range that volume accepts.
  audio.volume = effectsLevel() * gain;
  audio.playbackRate = rate;
  audio.play().catch(() => {});
}

export function stopEffects() {
  // Stopping a source also fires its onended, which takes it out of the set and disconnects it.
  for (const source of playing) source.stop();
}
