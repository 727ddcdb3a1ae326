import type { GameEvent, GameView, Phase } from '../../../shared/game/types';

/** How long each announcement holds up the game, in milliseconds. */
export const ANNOUNCEMENT_MS = {
  tinka: 750,
  zobra: 1200,
  'jack-defense': 850,
  'duel-restart': 850,
  victory: 1500,
  defeat: 1500,
  command: 750,
  penalty: 700,
  stopped: 700,
};

export type AnnouncementKind = keyof typeof ANNOUNCEMENT_MS;

export interface AnnouncementItem extends Partial<Omit<GameEvent, 'kind'>> {
  kind: AnnouncementKind;
  name?: string;
  /** A loser who stays to watch the next rounds. */
  spectator?: boolean;
  /** Not before its cards have landed. */
  readyAt: number;
}

const budgetOf = (name?: string) =>
  name && Object.hasOwn(ANNOUNCEMENT_MS, name) ? ANNOUNCEMENT_MS[name as AnnouncementKind] : 0;

export const eventAnnouncementDuration = (events: readonly Pick<GameEvent, 'kind' | 'cue'>[]): number =>
  events.reduce((sum, { kind, cue }) => sum + budgetOf(kind) + budgetOf(cue), 0);

function kindsOf({ kind, cue, playerId }: GameEvent, me: string): AnnouncementKind[] {
  const kinds: AnnouncementKind[] = [];
  if (cue === 'jack-defense' || cue === 'duel-restart') kinds.push(cue);
  if (kind === 'tinka' || kind === 'zobra' || kind === 'command') kinds.push(kind);
  if (kind === 'penalty' && playerId === me) kinds.push('penalty');
  if (kind === 'skip' && playerId === me) kinds.push('stopped');
  return kinds;
}

/** Everybody's calls and commands; penalties and blocked turns only to the player who suffers them. */
export function eventItems(game: GameView, after: number, me: string, readyAt: number): AnnouncementItem[] {
  const nameOf = (id?: string) => game.players.find((player) => player.id === id)?.name ?? 'Joueur';
  return game.events
    .filter((event) => event.id > after)
    .flatMap((event) =>
      kindsOf(event, me).map((kind) => ({ ...event, kind, name: nameOf(event.playerId), readyAt })),
    );
}

/** What the end of a round or tournament means to this player; nothing for those who neither won nor lost. */
export function outcomeItem(
  { winnerId, loserId, phase }: { winnerId: string | null; loserId: string | null; phase: Phase },
  me: string,
  readyAt: number,
): AnnouncementItem | undefined {
  if (winnerId === me) return { kind: 'victory', readyAt };
  if (loserId === me) return { kind: 'defeat', spectator: phase === 'roundOver', readyAt };
  return undefined;
}

function isOverBy(newer: AnnouncementItem, { kind, playerId }: AnnouncementItem): boolean {
  if (kind === 'command') return newer.kind === kind;
  return kind === 'tinka' && newer.playerId === playerId && ['tinka', 'zobra'].includes(newer.kind);
}

/** A last card that is already played needs no call any more, and a suit none once another one has been asked for. */
export const withoutOldCalls = (items: AnnouncementItem[]) =>
  items.filter((item, index) => !items.slice(index + 1).some((newer) => isOverBy(newer, item)));
