/*
 * Answers what players ask about themselves: who they are, the details of their account, and a
 * copy of their data to take away. Each route starts from the player id that requirePlayer has put
 * into the context, so nobody can name another player. Guests get an answer from the first route
 * only with fewer fields; the other two go through accountOf.
 */
import type { Me } from '../../shared/protocol/session';
import { PLAYER } from '../core/limits';
import { playerLimit } from '../core/rate-limit';
import { officialResults } from '../rooms/results';
import { accountSections } from './sections';
import { type AccountServices, accountOf, detailsOf } from './signed-in';

/** What the server knows of the player who asks. */
export function registerMe(services: AccountServices): void {
  const { api, store, sessions, profiles, rights, timers, devices } = services;
  const { requirePlayer } = sessions;
  const sections = accountSections(store);
  const resultsOf = officialResults(store);
  const limitExports = playerLimit(timers, PLAYER.exports);

  api.get('/v1/me', requirePlayer, (c) => {
    const id = c.get('playerId');
    const account = sessions.accountOf(id);
    const me: Me = { id, name: profiles.personOf(id).name, ...rights.of(id) };
    if (account) {
      me.account = detailsOf(account, services);
      devices.noteUse(c, id);
    }
    // Only a guest gets this token, and only on asking for it with sessionRecovery=1.
    if (!account && c.req.query('sessionRecovery') === '1') me.recoveryToken = sessions.recoveryTokenFor(c);
    return c.json(me);
  });

  api.get('/v1/account', requirePlayer, (c) => c.json(detailsOf(accountOf(c, services), services)));

  api.get('/v1/account/export', requirePlayer, (c) => {
    // Counted before anything is read, so a refused export costs no queries.
    limitExports(c);
    const { email, emailVerified, pendingEmail, username, playerId } = accountOf(c, services);
    const { name } = profiles.personOf(playerId);
    // The sessions are listed without their ids.
    const record = {
      exportedAt: new Date(timers.now()).toISOString(),
      account: { id: playerId, name, username, email, emailVerified, pendingEmail },
      officialResults: resultsOf(playerId),
      rights: rights.of(playerId),
      sessions: sessions.sessionsOf(playerId).map(({ id: _, ...session }) => session),
    };
    return c.body(sections.jsonWith(playerId, record), 200, { 'Content-Type': 'application/json' });
  });
}
