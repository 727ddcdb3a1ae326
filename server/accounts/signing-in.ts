/*
 * Opens and ends sessions: login has the guard check identifier and password before a session is
 * opened for the account's player, and logout revokes one session or all of them.
 */
import { z } from 'zod';
import { body, Refusal } from '../core/http';
import { password } from './input';
import { type AccountServices, signedIn } from './signed-in';

const credentials = z.object({ identifier: z.string().trim().max(254), password });
const logout = z.object({ all: z.boolean().default(false) });

export function registerSigningIn(services: AccountServices): void {
  const { api, sessions, devices, guard } = services;

  api.post('/v1/account/login', async (c) => {
    const { identifier, password: given } = await body(c, credentials);
    const account = await guard.openedBy(c, identifier, given);
    if (!account) throw new Refusal(403, 'L’adresse ou le mot de passe est incorrect.');
    return c.json(signedIn(c, services, sessions.open(c, account.playerId)));
  });

  api.post('/v1/account/logout', sessions.requirePlayer, async (c) => {
    const { all } = await body(c, logout);
    // `all` is false unless sent, so a plain logout ends just the session that made the request.
    const own = [c.get('sessionId')];
    sessions.revoke(all ? sessions.sessionsOf(c.get('playerId')).map(({ id }) => id) : own);
    if (all) devices.keepOnly(c, c.get('playerId'));
    return c.json({});
  });
}
