/*
 * Serves the three routes by which players list their support requests, open one and reply to one.
 * A body is checked against its schema first, then the pace of the writer, and only then is
 * anything stored, so a malformed letter uses up nobody's allowance. The team's answers reach the
 * same store through keepAnswers, and the list shows both sides together.
 */
import type { Context } from 'hono';
import { z } from 'zod';
import { SUPPORT_CATEGORIES, type Support } from '../../shared/protocol/support';
import { newcomersLimit } from '../accounts/regulars';
import { body, type Env, Refusal } from '../core/http';
import { NETWORK, PLAYER } from '../core/limits';
import { rateLimit } from '../core/rate-limit';
import type { Services } from '../services';
import { keepAnswers } from './answers';
import { createRequests } from './requests';

const MOST_SHOWN = 30;
/** The player writes up to 4000 characters; the page may add its diagnostic. */
const MOST_TEXT = 20_000;

const clientKey = z.string().min(1).max(100);
/**
 * Trimming comes first, so spaces do not count towards the least length: "  ok  " is long enough
 * for a reply, which needs 2 characters, but not for a new request, which needs 10.
 */
const message = (least: number, sentence: string) =>
  z.string().trim().min(least, sentence).max(MOST_TEXT, 'Votre message est trop long.');

/**
 * An unknown category becomes "other", so the letter is still accepted. Object.hasOwn keeps
 * inherited names such as "toString" from passing as categories.
 */
const newRequest = z.object({
  subject: z
    .string()
    .trim()
    .min(3, 'Donnez un sujet à votre demande.')
    .max(100, 'Le sujet est limité à 100 caractères.'),
  category: z
    .string()
    .transform((category) => (Object.hasOwn(SUPPORT_CATEGORIES, category) ? category : 'other')),
  message: message(10, 'Décrivez votre demande en quelques mots.'),
  clientKey,
});
const newReply = z.object({
  id: z.string(),
  message: message(2, 'Écrivez d’abord votre réponse.'),
  clientKey,
});

/** Players write to the people who run this server, and read their answers. */
export function registerSupport({ api, store, sessions, published, timers, mail }: Services): void {
  const { requirePlayer } = sessions;
  const requests = createRequests(store);
  keepAnswers({ store, published, timers });
  // All of it is kept, and every table waits while somebody's list of it is made.
  const writing = rateLimit(timers, PLAYER.letters);
  const limitNewcomers = newcomersLimit(store, timers, NETWORK.letters);
  // Runs before anything is stored. Players without a verified address pass two limits, the one
  // for newcomers first; the others pass only their own.
  const checkPace = (c: Context<Env>) => {
    const playerId = c.get('playerId');
    // Whoever has an account may have paid for something.
    if (!sessions.accountOf(playerId)?.emailVerified) limitNewcomers(c);
    writing.take(playerId, 'Vous avez beaucoup écrit à l’équipe aujourd’hui. Réessayez demain.');
  };

  api.get('/v1/support', requirePlayer, (c) => {
    const all = requests.ofPlayer(c.get('playerId'));
    // Cut only after sorting, so these are the 30 conversations with the latest activity. The
    // total still counts all: with 42 requests the page gets 30 tickets and a total of 42.
    const shown = all.slice(0, MOST_SHOWN);
    const support: Support = {
      tickets: shown.map(({ ticket }) => ticket),
      replies: shown.flatMap(({ replies }) => replies),
      categories: SUPPORT_CATEGORIES,
      total: all.length,
      mailConfigured: !!mail,
    };
    return c.json(support);
  });

  api.post('/v1/support', requirePlayer, async (c) => {
    const request = await body(c, newRequest);
    const playerId = c.get('playerId');
    checkPace(c);
    return c.json({ id: requests.open(playerId, request, timers.now()) });
  });

  api.post('/v1/support/reply', requirePlayer, async (c) => {
    const { id, message: text, clientKey: key } = await body(c, newReply);
    const playerId = c.get('playerId');
    // Somebody else's request gets the same answer as one that does not exist, so the reply does
    // not reveal which ids are taken. It comes before the pace check and costs no allowance.
    if (!requests.belongsTo(id, playerId)) throw new Refusal(404, 'Cette demande est introuvable.');
    checkPace(c);
    requests.reply(id, text, key, timers.now());
    return c.json({ id });
  });
}
