/*
 * Puts a deadline on the turns of human players in an offline game and moves for them when it
 * passes. `sync` is the centre: it compares the game with the recorded turn, starts, keeps or
 * drops that turn, and arms a single timer. When the timer fires, `expire` checks again and
 * `timeOut` plays, then syncs for the next position. The record lives inside the game, so it is
 * saved and restored with it, while `publish` copies it to `state.table` for display. Callers must
 * sync after changing the game or the route, since nothing here watches them.
 */
import {
  applyAction,
  type ClockTurn,
  type GameState,
  isActivePlayer,
  LOCAL_PLAYER,
  setTemporaryBot,
  type TurnClockSnapshot,
  type TurnClockState,
  timeoutAction,
} from '../../shared/game';
import { ANSWER_SECONDS, MISSED_TURNS } from '../../shared/limits';
import { emit } from '../core/events';
import { isTableBusy, type TableBudget } from '../core/table-budget';

/** What the clock reads and writes of the application's state. */
export interface ClockedTable {
  offline?: GameState | null;
  offlineId?: string | null;
  table: TableBudget & { offlineTurnClock?: TurnClockSnapshot | null };
  page: { mode: string; route: string; appSuspended?: boolean };
}

export interface ClockCollaborators {
  state: ClockedTable;
  persist?: () => void;
  onTimeout?: () => void;
  onReclaim?: () => void;
  now?: () => number;
  setTimer?: (callback: () => void, delay: number) => unknown;
  clearTimer?: (timer: unknown) => void;
  timeout?: typeof timeoutAction;
  reduce?: typeof applyAction;
  temporaryBot?: typeof setTemporaryBot;
  notify?: () => void;
}

export interface OfflineTurnClock {
  /** Brings the clock in line with the game and the route on show. */
  sync(): void;
  pause(): void;
  resume(): void;
  /** The player acted, so the time-outs before no longer count. */
  responded(playerId?: string): void;
  /** Gives the seat back to the player; false when it cannot be taken back. */
  reclaim(): boolean;
  destroy(): void;
}

const BUSY_RETRY = 100;

const nothing = () => {};

export function installOfflineTurnClock({
  state,
  persist = nothing,
  onTimeout = nothing,
  onReclaim = nothing,
  now = () => Date.now(),
  setTimer = (callback, delay) => setTimeout(callback, delay),
  clearTimer = (timer) => clearTimeout(timer as number),
  timeout = timeoutAction,
  reduce = applyAction,
  temporaryBot = setTemporaryBot,
  notify = () => emit('korvane-turn-clock'),
}: ClockCollaborators): OfflineTurnClock {
  let destroyed = false;
  let timer: unknown;
  /** the position that the pending timer was armed for */
  let timerKey: string | null = null;
  // Raised by every stop; a callback that remembers an older number knows that it was overtaken,
  // even if clearing its timer came too late.
  let attempt = 0;

  function stopTimer(): void {
    attempt++;
    if (timerKey !== null) clearTimer(timer);
    timerKey = null;
  }

  /** A timer that was overtaken by another one, or by a new position, does nothing. */
  function arm(key: string, delay: number, fire: () => void): void {
    // Must come before `attempt` is read: stopping raises the number, and the new timer would
    // otherwise take itself for an overtaken one.
    stopTimer();
    const armed = attempt;
    timerKey = key;
    timer = setTimer(() => {
      if (armed !== attempt) return;
      // Forgotten before `fire` runs, because `sync` arms nothing while it believes that a timer
      // for the same key is pending.
      timerKey = null;
      if (turnKey(state) === key) fire();
    }, delay);
  }

  function publish(): void {
    const clock = clockOf(state);
    const turn = clock?.turn;
    state.table.offlineTurnClock = {
      turnDeadline: turn?.deadline ?? null,
      turnStartedAt: turn?.startedAt ?? null,
      turnPlayerId: turn?.playerId ?? null,
      turnWindow: turn?.window ?? null,
      inactivity: { ...clock?.inactivity },
      temporaryBotIds: [...(clock?.temporaryBotIds ?? [])],
      canReclaim: canReclaim(state),
    };
    notify();
  }

  function pause(): void {
    stopTimer();
    const clock = clockOf(state);
    // A second pause keeps the first moment; overwriting it would charge the time between the two
    // to the player.
    if (clock && clock.pausedAt === null) {
      clock.pausedAt = now();
      persist();
    }
    publish();
  }

  /** Time that passed while the application was away is given back to the running turn. */
  function unpause(clock: TurnClockState): void {
    if (clock.pausedAt === null) return;
    // Paused at 35 s with the deadline at 45 s and back at 155 s, the player gets 120 s added: the
    // deadline moves to 165 s and 10 s remain. A system clock that was set back counts as no time
    // away.
    const away = Math.max(0, now() - clock.pausedAt);
    if (clock.turn) {
      clock.turn.startedAt += away;
      clock.turn.deadline += away;
    }
    clock.pausedAt = null;
    persist();
  }

  // Repeated calls for an unchanged position neither restart the turn nor push back its timer, so
  // calling once too often does no harm to the countdown.
  function sync(): void {
    if (destroyed) return;
    const game = state.offline;
    const clock = clockOf(state);
    const key = turnKey(state);
    if (!game || !clock || !key || !isHumanTurn(game)) {
      stopTimer();
      if (clock) clock.turn = null;
      publish();
      return;
    }
    // Stands before `unpause`, so that a sync from another page leaves the pause running instead
    // of ending it.
    if (isAway(state)) {
      pause();
      return;
    }
    unpause(clock);
    // Somebody acted since the turn was recorded. After a playable draw the same deadline goes on
    // under the new key; otherwise the turn is given up and a new one starts below.
    if (clock.turn && clock.turn.key !== key) {
      clock.turn = continuesAfterDraw(clock.turn, game)
        ? { ...clock.turn, key, version: game.version, drawnCardId: game.drawnCardId }
        : null;
      stopTimer();
    }
    if (!clock.turn) {
      // Only a turn that has not begun waits for the cards to settle. A retry already pending for
      // this position is left alone, or frequent syncs would keep postponing it.
      if (isTableBusy(state.table, now())) {
        if (timerKey === key) return;
        arm(key, BUSY_RETRY, sync);
        publish();
        return;
      }
      clock.turn = startTurn(game, key, now());
      persist();
    }
    publish();
    if (timerKey === key) return;
    const { deadline } = clock.turn;
    // A deadline that has already passed, as after a reload, gives a delay of 0, so the time-out
    // still goes through the timer. The comparison inside discards it if a pause has moved the
    // deadline since.
    arm(key, Math.max(0, deadline - now()), () => {
      if (clockOf(state)?.turn?.deadline === deadline) expire(deadline);
    });
  }

  // The state is checked afresh, since the route may have changed without a sync, and a timer that
  // fires early is simply armed again.
  function expire(deadline: number): void {
    if (isAway(state)) pause();
    else if (now() < deadline) sync();
    else timeOut(state.offline!);
  }

  // If the automatic move leaves the player holding a drawn card in the same turn, a pass follows
  // at once, with the version that the first move produced. A player who is no longer active after
  // it is not replaced by a robot.
  function timeOut(game: GameState): void {
    const playerId = game.currentPlayerId;
    let next = reduce(game, playerId, timeout(game, playerId));
    if (next.phase === 'playing' && next.currentPlayerId === playerId && next.drawnCardId) {
      next = reduce(next, playerId, { type: 'pass', version: next.version });
    }
    const missed = (next.turnClockState?.inactivity[playerId] ?? 0) + 1;
    const replaced = missed >= MISSED_TURNS && isActivePlayer(next, playerId);
    state.offline = replaced ? temporaryBot(next, playerId, true) : next;

    // Fetched again because `state.offline` may now be another object; a record taken from the old
    // game could be lost to the save.
    const clock = clockOf(state)!;
    clock.inactivity[playerId] = missed;
    if (replaced && !clock.temporaryBotIds.includes(playerId)) clock.temporaryBotIds.push(playerId);
    clock.turn = null;
    persist();
    publish();
    onTimeout();
    sync();
  }

  return {
    sync,
    pause,
    resume() {
      const clock = clockOf(state);
      if (clock) unpause(clock);
      sync();
    },
    // Clears the count but leaves the deadline alone; the caller's next `sync` sees to the turn
    // itself.
    responded(playerId = LOCAL_PLAYER) {
      const clock = clockOf(state);
      if (!clock) return;
      clock.inactivity[playerId] = 0;
      persist();
    },
    reclaim() {
      if (!canReclaim(state)) return false;
      stopTimer();
      state.offline = temporaryBot(state.offline!, LOCAL_PLAYER, false);
      const clock = clockOf(state)!;
      clock.temporaryBotIds = clock.temporaryBotIds.filter((id) => id !== LOCAL_PLAYER);
      clock.inactivity[LOCAL_PLAYER] = 0;
      // Dropping the turn gives the returning player a full one, if it is his move.
      clock.turn = null;
      persist();
      onReclaim();
      sync();
      return true;
    },
    destroy() {
      stopTimer();
      destroyed = true;
    },
  };
}

/** The clock's record inside the saved game; another game's record is replaced. */
function clockOf({ offline, offlineId }: ClockedTable): TurnClockState | null {
  if (!offline || !offlineId) return null;
  if (offline.turnClockState?.gameId !== offlineId) {
    offline.turnClockState = {
      gameId: offlineId,
      turn: null,
      inactivity: {},
      temporaryBotIds: [],
      pausedAt: null,
    };
  }
  return offline.turnClockState!;
}

/** Names a position: whenever it changes, somebody acted. */
function turnKey({ offline, offlineId }: ClockedTable): string | null {
  // A draw turns "game-1:2:7:you:turn" into "game-1:2:8:you:turn", which is enough to disarm an
  // old timer.
  if (offline?.phase !== 'playing') return null;
  return [offlineId, offline.round, offline.version, offline.currentPlayerId, windowOf(offline)].join(':');
}

function windowOf(game: GameState): ClockTurn['window'] {
  return game.duelFinish ? 'doubleZobra' : 'turn';
}

function startTurn(game: GameState, key: string, startedAt: number): ClockTurn {
  const { drawnCardId, version, round } = game;
  const window = windowOf(game);
  const seconds = window === 'doubleZobra' ? ANSWER_SECONDS : turnSeconds(game.rules.turnSeconds);
  const deadline = startedAt + seconds * 1000;
  return { key, drawnCardId, playerId: game.currentPlayerId, version, round, window, startedAt, deadline };
}

/**
 * 10 becomes 30 and 300 becomes 120; a value that is not a number, such as one absent from the
 * rules, gives 45.
 */
function turnSeconds(seconds: unknown): number {
  return typeof seconds === 'number' ? Math.min(120, Math.max(30, seconds)) : 45;
}

/** Robots have a pace of their own. */
function isHumanTurn(game: GameState): boolean {
  const player = game.players.find(({ id }) => id === game.currentPlayerId);
  return Boolean(player) && !player!.bot && isActivePlayer(game, player!.id);
}

/** A player who drew a playable card is still in the same turn. */
function continuesAfterDraw(turn: ClockTurn, game: GameState): boolean {
  // The recorded turn must have had no drawn card and the game must have one now, so the deadline
  // is carried over once per turn at most.
  const sameTurn = turn.round === game.round && turn.playerId === game.currentPlayerId;
  const ordinary = turn.window === 'turn' && !game.duelFinish;
  return sameTurn && ordinary && !turn.drawnCardId && Boolean(game.drawnCardId);
}

function isAway({ page }: ClockedTable): boolean {
  return Boolean(page.appSuspended) || page.mode !== 'offline' || page.route !== 'game';
}

function canReclaim(state: ClockedTable): boolean {
  return isActivePlayer(state.offline) && Boolean(clockOf(state)?.temporaryBotIds.includes(LOCAL_PLAYER));
}
