/*
 * Answers a page that embeds this one and asks how the local save stands: whether the migration is
 * complete and whether a game blocks it. A valid request is remembered in `request` and answered
 * at once. Later storage events answer the same requester again under the same request id, but
 * only when the status differs from `last`.
 */
import { KORVANE_SERVER, KORVANE_SITES } from '../../../shared/official-origins';
import { asRecord, isText } from '../../../shared/values';
import { migrationGameBlocked, readCompleteMigration, SERVER_MIGRATION_STORAGE_KEY } from './policy';

/** The page's own local save. This page reads it and never writes. */
const SAVE_KEY = 'korvane.v1';

interface Status {
  complete: boolean;
  inGame: boolean;
}

function readStatus(): Status | undefined {
  try {
    const text = localStorage.getItem(SAVE_KEY);
    const save = asRecord(JSON.parse(text ?? 'null'));
    const session = asRecord(asRecord(save.auths)[KORVANE_SERVER]);
    return {
      complete: readCompleteMigration(localStorage, KORVANE_SERVER) || session.account === true,
      inGame: text !== null && migrationGameBlocked(save),
    };
  } catch {
    // Unreadable storage or text that is not JSON gives no status, so `reply` stays silent instead
    // of reporting a false one.
    return undefined;
  }
}

let request: { origin: string; requestId: string } | undefined;
let last = '';

function reply(forced: boolean): void {
  const status = request && readStatus();
  if (!request || !status || (!forced && JSON.stringify(status) === last)) return;
  last = JSON.stringify(status);
  const { origin, requestId } = request;
  parent.postMessage({ source: 'korvane-migration-bridge', type: 'status', requestId, ...status }, origin);
}

addEventListener('message', ({ source, origin, data }) => {
  if (parent === window || source !== parent || !KORVANE_SITES.includes(origin)) return;
  const { source: sender, type, requestId } = asRecord(data);
  if (sender !== 'korvane-migration-site' || type !== 'request') return;
  if (!isText(requestId) || !/^[\w:-]{1,100}$/.test(requestId)) return;
  request = { origin, requestId };
  reply(true);
});
addEventListener('storage', ({ key }) => {
  // The key is null when the whole storage was cleared, which can change both answers.
  if (key === null || key === SAVE_KEY || key === SERVER_MIGRATION_STORAGE_KEY) reply(false);
});
