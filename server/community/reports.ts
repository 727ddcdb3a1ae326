/*
 * Takes in what one player reports of another and stores it together with its evidence. A request
 * has to be signed in, well-formed and within both limits before a single transaction writes the
 * report and then the evidence. Registering the endpoint also starts the settling and forgetting
 * of reports.
 */
import { randomBytes } from 'node:crypto';
import { z } from 'zod';
import { newcomersLimit } from '../accounts/regulars';
import { body, Refusal } from '../core/http';
import { NETWORK, PLAYER } from '../core/limits';
import { rateLimit } from '../core/rate-limit';
import type { Services } from '../services';
import { keepEvidence } from './evidence';
import { settleReports } from './settled-reports';

const DETAIL_LENGTH = 'Décrivez le problème en 8 à 2000 caractères.';

/**
 * Spaces at the ends are cut before the length is checked, so eight spaces count as none. A
 * missing room or message becomes an empty string, as their columns take no NULL.
 */
const report = z.object({
  targetId: z.string(),
  category: z.enum(['abuse', 'cheating', 'photo', 'spam', 'other']),
  detail: z.string().trim().min(8, DETAIL_LENGTH).max(2000, DETAIL_LENGTH),
  roomCode: z.string().max(6).default(''),
  messageId: z.string().max(60).default(''),
});

/** What players report of each other, kept for the people who run the server. */
export function registerReports(services: Services): void {
  const { api, store, sessions, timers } = services;
  const { requirePlayer } = sessions;
  const evidence = keepEvidence(services);
  const reporting = rateLimit(timers, PLAYER.reports);
  const limitNewcomers = newcomersLimit(store, timers, NETWORK.reports);
  // The names of that moment: a reported player may take another one.
  const save = store.prepare(`
    INSERT INTO reports (id, reporter_id, reporter_name, target_id, target_name, category, detail, room_code,
      message_id, created_at)
    SELECT @id, reporter.id, reporter.name, target.id, target.name, @category, @detail, @roomCode, @messageId, @now
    FROM players AS reporter JOIN players AS target ON target.id = @targetId WHERE reporter.id = @playerId`);

  api.post('/v1/reports', requirePlayer, async (c) => {
    const input = await body(c, report);
    const playerId = c.get('playerId');
    limitNewcomers(c);
    reporting.take(playerId, 'Vous avez envoyé beaucoup de signalements aujourd’hui. Réessayez demain.');
    // Eight bytes give 16 hexadecimal digits in small letters, the first eight of which are the
    // report's reference.
    const id = randomBytes(8).toString('hex');
    store.transaction(() => {
      const { changes } = save.run({ ...input, id, playerId, now: timers.now() });
      // The INSERT selects from both players' rows: if either is gone it adds nothing and raises
      // no error. Throwing here rolls the transaction back.
      if (changes === 0) throw new Refusal(404, 'Ce joueur n’est plus disponible.');
      evidence.take(id, playerId, input.targetId, input.roomCode);
    })();
    return c.json({ id });
  });
  settleReports(services);
}
