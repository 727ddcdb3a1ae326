import type { Context } from 'hono';
import { regularPlayers } from '../accounts/regulars';
import type { Env } from '../core/http';
import { NETWORK } from '../core/limits';
import { networkOf } from '../core/network';
import type { Services } from '../services';

interface Question {
  senderId: string;
  askedAt: number;
}

/** Whoever brings ever new names pushes out the oldest ones, and fills no memory. */
const MOST_KEPT = 50_000;

/**
 * Those whom nobody knows yet share some places in front of another player with all others of their network: the
 * latest question takes the place of the oldest, which `withdraw` takes back unless it has been answered. So hundreds of
 * made-up guests bury nobody, and a friend who has just come is heard all the same.
 */
export function strangersPlaces(
  { store, timers }: Pick<Services, 'store' | 'timers'>,
  withdraw: (senderId: string, targetId: string) => void,
) {
  const { most, per } = NETWORK.questionsToPlayer;
  const { now } = timers;
  const regular = regularPlayers(store, timers);
  /** Of each network to each player. Both are in the order of time, the oldest first. */
  const places = new Map<string, Question[]>();
  const isOld = (question?: Question) => !question || now() - question.askedAt >= per;
  return (c: Context<Env>, targetId: string): void => {
    const senderId = c.get('playerId');
    if (regular(senderId)) return;
    const key = `${networkOf(c)} ${targetId}`;
    const isOther = (question: Question) => question.senderId !== senderId && !isOld(question);
    const questions = (places.get(key) ?? []).filter(isOther);
    places.delete(key);
    places.set(key, [...questions, { senderId, askedAt: now() }].slice(-most));
    const [oldest] = questions;
    if (questions.length === most && !regular(oldest!.senderId)) withdraw(oldest!.senderId, targetId);
    for (const [key, questions] of places) {
      if (places.size <= MOST_KEPT && !isOld(questions.at(-1))) break;
      places.delete(key);
    }
  };
}
