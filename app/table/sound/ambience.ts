/*
 * Plays the looping music behind the screens and cross-fades when the route calls for the other
 * loop. syncAmbience is the way in: it notes the route, starts the chosen player on the audio
 * graph or as a plain file, then fades or only sets the levels. Players stay in mixer.players with
 * their place in the loop, so music resumes where it stopped. A start on the graph waits several
 * times, and therefore checks afterwards that it is still the one wanted.
 */
import { isLineSpared } from '../../core/ahead';
import { type AudioName, wavAddress } from './data';
import {
  type AmbiencePlayer,
  hasGraphs,
  isAudible,
  isRunning,
  mixer,
  openGraph,
  readyGraph,
  readySound,
  setLevels,
} from './mixer';

const CROSS_FADE = 650;

let activeRoute = 'home';
let chosen: AudioName | undefined;
let fading = 0;
let first: Promise<unknown> | undefined;

/** The player has just turned the music on, and didn't only find it so. */
let isAskedFor = false;
let ask = () => {};
/**
 * The executor runs at once, so ask already settles this promise by the time askForMusic can be
 * called.
 */
const asked = new Promise<void>((resolve) => {
  ask = resolve;
});

export function askForMusic(): void {
  isAskedFor = true;
  ask();
}

/**
 * The music is larger than all the rest of the game; on a slow line it would hold up what must be seen. Whoever asks
 * for it need not wait.
 */
export function playMusicAfter(downloads: Promise<unknown>): void {
  // Whichever comes first lets the music load. Until this is called, first is undefined and
  // awaiting it delays nothing.
  first = Promise.race([downloads, asked]);
}

const isWanted = () => isAudible() && mixer.settings.ambience && (isAskedFor || !isLineSpared());

function playerFor(name: AudioName): AmbiencePlayer {
  let player = mixer.players.get(name);
  if (!player) {
    player = { name, mix: 0, from: 0, to: 0, offset: 0, startedAt: 0, request: 0, loading: false };
    mixer.players.set(name, player);
  }
  return player;
}

/** Lets the ambience follow the screen: one for the table, one for everything else. */
export function syncAmbience(route?: string): void {
  // The route is kept even while music is unwanted, so that a later call without a route still
  // picks the right loop.
  activeRoute = route ?? activeRoute;
  if (!isWanted()) return;
  const choice = activeRoute === 'game' ? 'game-reflection' : 'menu-festival';
  const changed = choice !== chosen;
  chosen = choice;
  start(playerFor(choice));
  if (changed) crossFade();
  else setLevels();
}

function crossFade() {
  // A fade still under way is dropped, and the new one begins from the present mix: a player at
  // 0.4 goes on from 0.4 instead of jumping.
  cancelAnimationFrame(fading);
  const begin = performance.now();
  for (const player of mixer.players.values()) {
    player.from = player.mix;
    player.to = player.name === chosen ? 1 : 0;
  }
  const step = () => {
    // Runs from 0 to 1 and stays there. After 325 ms it is 0.5, and a player on its way from 1 to
    // 0 has a mix of 0.5.
    const t = Math.min(1, (performance.now() - begin) / CROSS_FADE);
    for (const player of mixer.players.values()) player.mix = player.from + (player.to - player.from) * t;
    setLevels();
    // A hidden page gets no animation frames, so there the fade ends at once and the outgoing
    // players are paused without waiting for silence.
    if (t < 1 && !document.hidden) fading = requestAnimationFrame(step);
    else for (const player of mixer.players.values()) if (player.to === 0) pauseMusic(player);
  };
  fading = requestAnimationFrame(step);
}

function start(player: AmbiencePlayer) {
  if (hasGraphs()) startOnGraph(player).catch(() => {});
  else startFile(player);
}

function startFile(player: AmbiencePlayer) {
  if (!player.audio) {
    player.audio = new Audio();
    // Nothing is downloaded until play is called.
    player.audio.preload = 'none';
    player.audio.loop = true;
    player.audio.src = wavAddress(player.name);
  }
  if (player.audio.paused) player.audio.play().catch(() => {});
}

async function startOnGraph(player: AmbiencePlayer) {
  // syncAmbience may call this any number of times: a start under way or a source on the open
  // graph is left alone. A source on a closed graph is paused first, which saves its place.
  if (player.loading || (player.source && player.graph === openGraph())) return;
  if (player.source) pauseMusic(player);
  const { epoch } = mixer;
  // Taken after pauseMusic, which raises the number itself; taken before, this start would count
  // as outdated.
  const request = ++player.request;
  player.loading = true;
  try {
    const graph = await readyGraph();
    if (!graph) return;
    await first;
    const buffer = await readySound(graph, player.name);
    // While loading, a pause, a newer start or another choice of loop may have come in between.
    const isCurrent = request === player.request && epoch === mixer.epoch && player.name === chosen;
    if (!isCurrent || !isWanted() || !isRunning(graph)) return;
    if (player.graph !== graph) {
      player.graph = graph;
      // Starts silent, so that setLevels raises the music gently. The node belongs to its context
      // and can't be carried over to another graph.
      player.gain = new GainNode(graph.context, { gain: 0 });
      player.gain.connect(graph.context.destination);
    }
    // A buffer source can be started only once, so every start needs a new one.
    player.source = new AudioBufferSourceNode(graph.context, { buffer, loop: true });
    player.source.connect(player.gain!);
    player.source.start(0, player.offset % buffer.duration);
    player.startedAt = graph.context.currentTime;
    setLevels();
  } finally {
    // An outdated start must not clear the flag, which may by now belong to a newer one.
    if (request === player.request) player.loading = false;
  }
}

/** Stops the music and remembers the place in its loop. */
function pauseMusic(player: AmbiencePlayer) {
  // Done even without a source: it makes a start that is still loading give up.
  player.request++;
  player.loading = false;
  player.audio?.pause();
  if (!player.source) return;
  const { buffer, context } = player.source;
  // With an offset of 50 s in a loop of 60 s and 15 s played since, the next start is at 65 % 60 =
  // 5 s.
  player.offset = (player.offset + context.currentTime - player.startedAt) % buffer!.duration;
  player.source.stop();
  player.source.disconnect();
  player.source = undefined;
}

export function pauseAmbience() {
  for (const player of mixer.players.values()) pauseMusic(player);
}

/** A fade that a pause cuts short counts as finished. */
export function finishCrossFade() {
  cancelAnimationFrame(fading);
  for (const player of mixer.players.values()) player.mix = player.to;
}
