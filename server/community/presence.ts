import { z } from 'zod';
import type { PresenceReply } from '../../shared/protocol/people';
import { body } from '../core/http';
import { tableOf } from '../rooms/moving';
import type { Services } from '../services';

/** A page gives a sign of life every 25 seconds. */
const BELIEVED_FOR = 60_000;

const report = z.object({
  clientId: z.string().max(60),
  sequence: z.int().positive(),
  platform: z.enum(['android', 'web']),
  active: z.boolean(),
  trackVisit: z.boolean().optional(),
  visitId: z.string().max(60).optional(),
});
const pageView = z.object({ surface: z.enum(['site', 'game']), id: z.string().max(60) });

interface Page {
  playerId: string;
  sequence: number;
  active: boolean;
  seenAt: number;
  visitId?: string;
  /** The room of which it has last been told, when nobody was there. */
  knows?: string;
}

/** Who has the game in front of them, and how often it is opened. Returns whether a player is there now. */
export function registerPresence({
  api,
  store,
  sessions,
  timers,
  rooms,
}: Services): (playerId: string) => boolean {
  const { requirePlayer } = sessions;
  const { now } = timers;
  const count = store.prepare(`
    INSERT INTO traffic (day, kind, count) VALUES (?, ?, 1)
    ON CONFLICT (day, kind) DO UPDATE SET count = count + 1`);
  const countToday = (kind: string) => void count.run(new Date(now()).toISOString().slice(0, 10), kind);
  // Oldest sign of life first, so that forgetting looks at nothing that stays.
  const pages = new Map<string, Page>();
  /** How many pages each player has open: a search asks for twenty players, and looks through no others. */
  const active = new Map<string, number>();

  const remove = (clientId: string) => {
    const page = pages.get(clientId);
    pages.delete(clientId);
    if (!page?.active) return;
    const left = active.get(page.playerId)! - 1;
    if (left) active.set(page.playerId, left);
    else active.delete(page.playerId);
  };
  const add = (clientId: string, page: Page) => {
    pages.set(clientId, page);
    if (page.active) active.set(page.playerId, (active.get(page.playerId) ?? 0) + 1);
  };
  const forgetSilentPages = () => {
    for (const [clientId, { seenAt }] of pages) {
      if (now() - seenAt < BELIEVED_FOR) return;
      remove(clientId);
    }
  };

  api.post('/v1/presence', requirePlayer, async (c) => {
    const { clientId, sequence, platform, trackVisit, visitId, ...said } = await body(c, report);
    forgetSilentPages();
    const before = pages.get(clientId);
    const playerId = c.get('playerId');
    // Reports overtake each other: the farewell of a page must not lose to the sign of life before it.
    if (before && before.sequence >= sequence) return c.json({ accepted: false });
    const room = rooms.whereIs(playerId) ?? '';
    const leftAt = rooms.leftAt(room);
    const knows = leftAt ? `${playerId} ${room} ${leftAt}` : undefined;
    const page: Page = { ...said, playerId, sequence, seenAt: now(), visitId: before?.visitId, knows };
    const accepted = page.active && trackVisit === true && visitId !== undefined;
    if (accepted && visitId !== before?.visitId) {
      countToday(`visit-${platform}`);
      page.visitId = visitId;
    }
    remove(clientId);
    add(clientId, page);
    // Nothing changes while nobody is there, and a room that sleeps need not wake with each sign of life.
    const isKnown = before?.active && knows && before.knows === knows && !rooms.isAwake(room);
    const table = page.active && !isKnown ? (tableOf(rooms, playerId)?.code ?? null) : undefined;
    return c.json({ accepted, table } satisfies PresenceReply);
  });

  api.post('/v1/traffic/view', async (c) => {
    countToday(`view-${(await body(c, pageView)).surface}`);
    return c.json({});
  });

  return (playerId) => {
    forgetSilentPages();
    return active.has(playerId);
  };
}
