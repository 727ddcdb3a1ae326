import type { CrowdedReply } from './refusals';

/** So long a page comes back by itself before its player hears of the crowd. */
const PATIENCE = 20_000;
/** Pages that were turned away in the same moment don't come back in the same moment. */
const SPREAD = 0.25;

/**
 * Asks the game server until it is this page's turn: in a crowd it tells when that is, and has done nothing yet. An
 * answer that nobody wants any more isn't waited for.
 */
export async function inTurn<Answer>(
  ask: () => Promise<Answer>,
  refusalIn: (answer: Answer) => unknown,
  isWanted = () => true,
): Promise<Answer> {
  const start = Date.now();
  for (;;) {
    const answer = await ask();
    const { code, retryAfterSeconds } = ((await refusalIn(answer)) ?? {}) as Partial<CrowdedReply>;
    const pause = 1000 * (retryAfterSeconds ?? 1);
    if (code !== 'crowded' || Date.now() - start + pause > PATIENCE) return answer;
    await new Promise<void>((later) => setTimeout(later, pause * (1 + SPREAD * Math.random())));
    if (!isWanted()) return answer;
  }
}

interface Answer {
  ok: boolean;
  clone(): { json(): Promise<unknown> };
}

const refusalIn = (answer: Answer) =>
  answer.ok
    ? undefined
    : answer
        .clone()
        .json()
        .catch(() => undefined);

/** `ask` makes each request anew, so that each has the whole of its time. */
export const fetchInTurn = <Reply extends Answer>(ask: () => Promise<Reply>, isWanted?: () => boolean) =>
  inTurn(ask, refusalIn, isWanted);
