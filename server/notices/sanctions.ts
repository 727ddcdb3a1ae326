import { z } from 'zod';
import type { Sanction } from '../../shared/protocol/notices';
import type { Store } from '../core/database';
import { Refusal } from '../core/http';
import { logError } from '../core/log';
import { writtenMoment } from '../core/moments';
import { derived, type Published, publicId } from '../core/published';
import type { Timers } from '../core/timers';
import { type Held, watchChanges } from './changes';

const ABOUT = `
Sanctions: players who are warned, who may not talk for a while, or who may not play online.

  "player"  the player's id, as the reports name it
  "kind"    "warning": only tells the player
            "mute":    closes written messages and voice
            "ban":     closes online play; robots and lessons stay open
  "reason"  shown to the player, in French
  "until"   the end, like "2027-01-31 18:00 Europe/Paris"; without it the sanction holds until it is taken out of this file

[
  { "player": "0123456789abcdef0123456789abcdef", "kind": "mute", "reason": "Insultes répétées.", "until": "2027-01-31 18:00 Europe/Paris" }
]`;

const entry = z.strictObject({
  player: z.string().regex(/^[0-9a-f]{32}$/, 'A player id has 32 characters, 0 to 9 and a to f'),
  kind: z.enum(['warning', 'mute', 'ban']),
  reason: z.string().trim().min(1),
  until: writtenMoment.optional(),
});

type Entry = z.output<typeof entry> & Held;

const SENTENCES: Record<Sanction['kind'], string> = {
  warning: 'L’équipe vous adresse un avertissement',
  mute: 'Vos discussions sont suspendues',
  ban: 'Votre compte est suspendu',
};

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

/** How long something still lasts, which is the same in every time zone. */
function lasting(ms: number): string {
  const [minutes, hours, days] = [Math.ceil(ms / MINUTE), Math.round(ms / HOUR), Math.round(ms / DAY)];
  const [count, unit] = minutes < 60 ? [minutes, 'minute'] : hours < 48 ? [hours, 'heure'] : [days, 'jour'];
  return ` pendant encore ${count} ${unit}${count > 1 ? 's' : ''}`;
}

/** Calls the listener with what has begun; nothing has when something else came to its end. */
type SanctionListener = (playerId: string, begun: Sanction[]) => void;

export interface Sanctions {
  /** What holds against the player now. */
  sanctionsOf(playerId: string): Sanction[];
  /** Chat and voice are closed for this player. */
  isMuted(playerId: string): boolean;
  /** Online play is closed for this player. */
  isBanned(playerId: string): boolean;
  /** Turns down whoever may not talk: written messages, recordings and voice. */
  requireVoice(playerId: string): void;
  /** Turns down whoever may not play online. */
  requirePlay(playerId: string): void;
  /** Calls the listener as soon as what holds against a player has changed. */
  onChange(listener: SanctionListener): void;
  close(): void;
}

export function publishedSanctions(published: Published, store: Store, timers: Timers): Sanctions {
  const { now } = timers;
  const nameOf = store.prepare('SELECT name FROM players WHERE id = ?').pluck();
  let former = new Set<string>();
  const written = published.list('sanctions', {
    about: ABOUT,
    entry,
    // An id is soon mistaken for another one.
    follow: (entries) => {
      const lines = entries.map((each) => JSON.stringify(each));
      const added = entries.filter((_, index) => !former.has(lines[index]!));
      former = new Set(lines);
      const news = added.map(
        ({ kind, player }) => `${kind} for ${nameOf.get(player) ?? `nobody: no player has the id ${player}`}`,
      );
      return news.length ? `New: ${news.join(', ')}` : undefined;
    },
  });
  const all = derived(written, (entries) =>
    entries.map((each) => ({ ...each, id: publicId(JSON.stringify(each)) })),
  );
  const byPlayer = derived(all, (entries) => {
    const groups = new Map<string, Entry[]>();
    for (const each of entries) groups.set(each.player, [...(groups.get(each.player) ?? []), each]);
    return groups;
  });

  const holds = ({ until = Infinity }: Entry) => until > now();
  const holdingAgainst = (playerId: string) => (byPlayer().get(playerId) ?? []).filter(holds);
  const view = ({ id, kind, reason, until }: Entry): Sanction => ({
    ...{ id, kind, reason, expiresAt: until },
    sentence: `${SENTENCES[kind]}${until ? lasting(until - now()) : ''}. Motif : ${reason}`,
  });
  const find = (playerId: string, kind: Sanction['kind']) =>
    holdingAgainst(playerId).find((each) => each.kind === kind);
  const refuse = (playerId: string, kind: Sanction['kind']) => {
    const found = find(playerId, kind);
    if (found) throw new Refusal(403, view(found).sentence, { code: 'sanctioned' });
  };

  const listeners: SanctionListener[] = [];
  const watch = watchChanges(all, timers, (playerId, begun) => {
    for (const listener of listeners) {
      try {
        listener(playerId, begun.map(view));
      } catch (error) {
        // A full disk, for one. The player is refused everything all the same.
        logError('A sanction does not show everywhere yet', error);
      }
    }
  });

  return {
    sanctionsOf: (id) => holdingAgainst(id).map(view),
    isMuted: (id) => find(id, 'mute') !== undefined,
    isBanned: (id) => find(id, 'ban') !== undefined,
    requireVoice: (id) => refuse(id, 'mute'),
    requirePlay: (id) => refuse(id, 'ban'),
    onChange: (listener) => void listeners.push(listener),
    close: watch.close,
  };
}
