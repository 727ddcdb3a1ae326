import { z } from 'zod';
import type { Sanction } from '../../shared/protocol/notices';
import { Refusal } from '../core/http';
import { type Published, writtenMoment } from '../core/published';
import type { Timers } from '../core/timers';

const ABOUT = `
Sanctions: players who are warned, who may not talk for a while, or who may not play online.

  "player"  the player's id, as the reports name it
  "kind"    "warning": only tells the player
            "mute":    closes written messages and voice
            "ban":     closes online play; robots and lessons stay open
  "reason"  shown to the player, in French
  "until"   the end, like "2027-01-31 18:00"; without it the sanction holds until it is taken out of this file

[
  { "player": "0123456789abcdef0123456789abcdef", "kind": "mute", "reason": "Insultes répétées.", "until": "2027-01-31 18:00" }
]`;

const entry = z.strictObject({
  player: z.string().regex(/^[0-9a-f]{32}$/, 'A player id has 32 characters, 0 to 9 and a to f'),
  kind: z.enum(['warning', 'mute', 'ban']),
  reason: z.string().trim().min(1),
  until: writtenMoment.optional(),
});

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
}

export function publishedSanctions(published: Published, { now }: Pick<Timers, 'now'>): Sanctions {
  const all = published.list('sanctions', { about: ABOUT, entry });
  const sanctionsOf = (playerId: string): Sanction[] =>
    all()
      .filter(({ player, until = Infinity }) => player === playerId && until > now())
      .map(({ kind, reason, until }) => ({ kind, reason, expiresAt: until }));

  const find = (playerId: string, kind: Sanction['kind']) =>
    sanctionsOf(playerId).find((sanction) => sanction.kind === kind);
  const refuse = (playerId: string, kind: Sanction['kind'], sentence: string) => {
    const sanction = find(playerId, kind);
    if (sanction) throw new Refusal(403, `${sentence} Motif : ${sanction.reason}`);
  };
  return {
    sanctionsOf,
    isMuted: (id) => find(id, 'mute') !== undefined,
    isBanned: (id) => find(id, 'ban') !== undefined,
    requireVoice: (id) => refuse(id, 'mute', 'Vos discussions sont suspendues.'),
    requirePlay: (id) => refuse(id, 'ban', 'Votre compte est suspendu.'),
  };
}
