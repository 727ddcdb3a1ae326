/*
 * Lists the sessions of a player, marks the one that is asking, and revokes those that the player
 * picks; it also tells the interface version.
 */
import { z } from 'zod';
import type { SignedInDevices } from '../../shared/protocol/people';
import { INTERFACE_VERSION } from '../../shared/version';
import { body } from '../core/http';
import type { Services } from '../services';

const chosenDevices = z.object({ ids: z.array(z.string()).max(1000) });

/** The devices on which a player is signed in. */
export function registerDevices({ api, sessions }: Services): void {
  const { requirePlayer, sessionsOf, revoke } = sessions;
  api.get('/v1/me/sessions', requirePlayer, (c) => {
    const current = c.get('sessionId');
    const sessions = sessionsOf(c.get('playerId')).map((device) => ({
      ...device,
      current: device.id === current,
    }));
    return c.json({ sessions } satisfies SignedInDevices);
  });

  api.post('/v1/me/sessions', requirePlayer, async (c) => {
    const { ids } = await body(c, chosenDevices);
    // The chosen ids only narrow down the player's own other sessions. An id that belongs to
    // somebody else or to nothing is ignored, and the current session stays even if it is among
    // them.
    const others = sessionsOf(c.get('playerId')).filter(({ id }) => id !== c.get('sessionId'));
    revoke(others.map(({ id }) => id).filter((id) => ids.includes(id)));
    return c.json({});
  });

  api.get('/v1/me/diagnostic', requirePlayer, (c) => c.json({ version: INTERFACE_VERSION }));
}
