import { inTurn } from '../../shared/protocol/crowd';
import type { Method, PathOf, Replies } from '../../shared/protocol/replies';
import type { Session } from '../../shared/protocol/session';
import { asRecord, isText } from '../../shared/values';
import { emit } from './events';
import { applicationHeaders } from './installation';
import { nextTask } from './next-task';
import { idHeader, isCareful, noteUnheard, takeUnheard } from './repeats';
import { currentSession, serverUrl } from './server';
import { ServerError, UnheardError } from './server-errors';
import { endGuestSession, endSession, installSession, renewedElsewhere } from './session-life';
import { unchanged } from './stale';
import { uuid } from './uuid';
import { fetchWatched } from './watched-stream';

const TIMEOUT = 15_000;

export const CONNECTION_CHANGED = 'La connexion a changé. Relancez votre demande.';

/** `mayRepeat` says that it makes no difference whether the server hears the request once or twice. */
async function fetchReply(
  address: string,
  options: RequestInit,
  mayRepeat: boolean,
): Promise<{ status: number; reply: unknown }> {
  const start = Date.now();
  const ask = async () => {
    const response = await fetchWatched(address, options, TIMEOUT);
    return { status: response.status, text: await response.text() };
  };
  // One broken connection is no broken line.
  const answer = ask().catch((error) => {
    if (!mayRepeat || Date.now() - start >= TIMEOUT) throw error;
    return ask();
  });
  const { status, text } = await answer.catch(() => {
    emit('korvane-unreachable');
    throw new UnheardError('Serveur inaccessible. Vérifiez votre connexion Internet.');
  });
  return { status, reply: parseReply(text) };
}

function parseReply(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    throw new UnheardError();
  }
}

/** After these the server no longer takes the session that has asked, and most of them bring the next one. */
const LAST_OF_SESSION = [
  '/v1/account/register',
  '/v1/account/security',
  '/v1/account/logout',
  '/v1/profile/rotate',
  '/v1/profile/delete',
];
/** Who asks for these a second time is refused, gets something else, or is told of twice. */
const ONLY_ONCE = [
  ...LAST_OF_SESSION,
  '/v1/session',
  '/v1/account/verify',
  '/v1/account/reset',
  '/v1/reports',
];
/** Lasts until the page has acted on the answer to such a request. */
let change: Promise<void> | undefined;

/**
 * One request to the current server. An error carries a sentence for the player, and, when the server itself
 * refused, is a `ServerError`.
 */
export function api<Path extends PathOf<M>, M extends Method = 'GET'>(
  path: Path,
  method?: M,
  body?: unknown,
  anonymous = false,
  // However often the question is sent before somebody answers, what it asks for happens once.
  id = method === 'POST' ? uuid() : undefined,
): Promise<Replies[M][Path]> {
  const question: Question = { path, method: method ?? 'GET', body: JSON.stringify(body), anonymous };
  const answer = ONLY_ONCE.includes(path) ? askOnce(question) : request({ ...question, id });
  return answer as Promise<Replies[M][Path]>;
}

/**
 * Asks for something that must not happen twice, though its player presses again because nobody has answered. They may
 * also want a second one, or the same again after its end: `isOver` tells by the answer to the earlier press.
 * Everything else is asked for anew with each press, since much may have happened in between.
 */
export const apiOnce = <Path extends PathOf<'POST'>>(
  path: Path,
  body: unknown,
  isOver?: (reply: Replies['POST'][Path]) => boolean | Promise<boolean>,
) =>
  askOnce(
    { path, method: 'POST', body: JSON.stringify(body), anonymous: false },
    isOver as IsOver | undefined,
  ) as Promise<Replies['POST'][Path]>;

interface Question {
  path: string;
  method: Method;
  body: string | undefined;
  anonymous: boolean;
  /** That of a request which changes something. */
  id?: string;
}

type IsOver = (reply: unknown) => boolean | Promise<boolean>;

async function askOnce(question: Question, isOver: IsOver = () => false): Promise<unknown> {
  const wish = JSON.stringify([serverUrl(), currentSession()?.id, question.path, question.body]);
  const former = takeUnheard(wish);
  const id = former ?? uuid();
  try {
    const reply = await request({ ...question, id });
    if (!former || !(await isOver(reply))) return reply;
  } catch (error) {
    if (error instanceof UnheardError) noteUnheard(wish, id);
    throw error;
  }
  return askOnce(question, isOver);
}

/** `repeated` marks the one repeat after a renewal. */
async function request(question: Question, repeated = false): Promise<unknown> {
  const { path, method, body, anonymous, id } = question;
  const server = serverUrl();
  // As it is now: its record may be exchanged while the answer is on its way.
  const session = anonymous || !currentSession() ? undefined : { ...currentSession()! };
  const headers = {
    'Content-Type': 'application/json',
    ...applicationHeaders(),
    ...idHeader(server, id),
    ...(session && { Authorization: `Bearer ${session.token}` }),
  };
  const answer = inTurn(
    () => fetchReply(server + path, { method, headers, body }, !id || isCareful(server)),
    ({ reply }) => reply,
    unchanged(() => [serverUrl(), currentSession()?.id]),
  );
  const isLast = LAST_OF_SESSION.includes(path);
  if (isLast) change = answer.then(nextTask, () => {});
  const { status, reply } = await answer;
  if (status >= 200 && status < 300) return reply;

  // What was on its way meanwhile is refused, which says nothing about the session that comes.
  if (status === 401 && session && !isLast) await change;
  if (status === 401 && session && !repeated && isRenewed(server, session)) return request(question, true);
  if (status === 401 && session && isCurrent(server, session)) {
    const guest = !session.account && !session.revoked;
    if (guest && !repeated) {
      await renewSession(session);
      return request(question, true);
    }
    if (!guest) await endSession(session);
    if (!repeated && isRenewed(server, session)) return request(question, true);
  }
  const { error } = asRecord(reply);
  throw new ServerError(isText(error) && error ? error : 'La demande a échoué.', status, reply);
}

const isCurrent = (server: string, { token }: Session) =>
  serverUrl() === server && currentSession()?.token === token;

/** Another request has had the same player's session renewed while this one was on its way. */
const isRenewed = (server: string, session: Session) =>
  !isCurrent(server, session) && serverUrl() === server && currentSession()?.id === session.id;

/** By the token that is exchanged. */
const renewals = new Map<string, Promise<Session>>();

/** Exchanges a guest session for a new one of the same player. Whoever else needs that waits for the same one. */
export function renewSession(session: Session): Promise<Session> {
  const { token } = session;
  const renewal = renewals.get(token) ?? renew({ ...session }).finally(() => renewals.delete(token));
  renewals.set(token, renewal);
  return renewal;
}

async function renew(session: Session): Promise<Session> {
  const server = serverUrl();
  try {
    const recoveryToken = session.recoveryToken || session.token;
    const renewed = await api('/v1/session/renew', 'POST', { recoveryToken }, true);
    if (!isCurrent(server, session)) throw new Error(CONNECTION_CHANGED);
    installSession(server, renewed);
    return renewed;
  } catch (error) {
    if (error instanceof ServerError && [400, 401].includes(error.status)) {
      const renewed = isCurrent(server, session) && (await renewedElsewhere(session));
      if (renewed) return renewed;
      await endGuestSession(session);
    }
    throw error;
  }
}
