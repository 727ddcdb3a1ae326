import { z } from 'zod';
import { SUPPORT_CATEGORIES, type Support } from '../../shared/protocol/support';
import type { Store } from '../database';
import { type Api, body, Refusal } from '../http';
import type { Published } from '../published';
import type { Sessions } from '../sessions';
import type { Timers } from '../timers';
import { publishedAnswers } from './answers';
import { createRequests } from './requests';

const MOST_SHOWN = 30;
/** The player writes up to 4000 characters; the page may add its diagnostic. */
const MOST_TEXT = 20_000;

const clientKey = z.string().min(1).max(100);
const message = (least: number, sentence: string) =>
  z.string().trim().min(least, sentence).max(MOST_TEXT, 'Votre message est trop long.');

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
export function registerSupport(
  api: Api,
  store: Store,
  { requirePlayer }: Sessions,
  published: Published,
  { now }: Pick<Timers, 'now'>,
  mailConfigured: boolean,
): void {
  const requests = createRequests(store, publishedAnswers(published));

  api.get('/v1/support', requirePlayer, (c) => {
    const all = requests.ofPlayer(c.get('playerId'));
    const shown = all.slice(0, MOST_SHOWN);
    const support: Support = {
      tickets: shown.map(({ ticket }) => ticket),
      replies: shown.flatMap(({ replies }) => replies),
      categories: SUPPORT_CATEGORIES,
      total: all.length,
      mailConfigured,
    };
    return c.json(support);
  });

  api.post('/v1/support', requirePlayer, async (c) =>
    c.json({ id: requests.open(c.get('playerId'), await body(c, newRequest), now()) }),
  );

  api.post('/v1/support/reply', requirePlayer, async (c) => {
    const { id, message: text, clientKey: key } = await body(c, newReply);
    if (!requests.belongsTo(id, c.get('playerId'))) throw new Refusal(404, 'Cette demande est introuvable.');
    requests.reply(id, text, key, now());
    return c.json({ id });
  });
}
