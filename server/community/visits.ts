/*
 * Lets players save their own salon and look at those of their friends. What is sent in goes
 * through `salonFrom` with the owner's rights before it is stored, and again at each visit, with
 * the rights the owner has by then.
 */
import { z } from 'zod';
import { body, Refusal } from '../core/http';
import { PLAYER } from '../core/limits';
import { playerLimit } from '../core/rate-limit';
import { salonFrom } from '../rooms/salons';
import type { Services } from '../services';
import { ownSalons } from './own-salons';
import type { Allows } from './privacy';

const ownSalon = z.object({ salon: z.record(z.string(), z.unknown()) });

/** Friends visit each other's salons. */
export function registerVisits(
  { api, store, timers, keep, sessions, profiles, relations, rights }: Services,
  allows: Allows,
): void {
  const { requirePlayer } = sessions;
  const salons = ownSalons(store);
  const limitSalons = playerLimit(timers, PLAYER.salons);

  api.post('/v1/salon', requirePlayer, async (c) => {
    limitSalons(c);
    const { salon } = await body(c, ownSalon);
    const id = c.get('playerId');
    const own = JSON.stringify(salonFrom(salon, rights.listOf(id)));
    // Only the difference counts: 900 characters in place of 700 make 200, and a shorter salon
    // gives a negative number. This has to come before the save, while the former size can still
    // be read.
    keep(c, own.length - salons.sizeOf(id));
    salons.save(id, own);
    return c.json({ saved: true });
  });

  api.get('/v1/friends/:id/salon', requirePlayer, (c) => {
    const ownerId = c.req.param('id');
    const id = c.get('playerId');
    // One sentence for every reason: a player who was blocked learns nothing from it.
    if (!relations.areFriends(id, ownerId) || !allows(ownerId, 'visit', id)) {
      throw new Refusal(403, 'Ce salon n’est pas ouvert à la visite.');
    }
    // Looked up only after the check above, so that a 404 tells nobody but permitted friends that
    // no salon is there.
    const salon = salons.find(ownerId);
    if (!salon) throw new Refusal(404, 'Ce joueur n’a pas encore partagé son salon.');
    return c.json({
      owner: { id: ownerId, name: profiles.personOf(ownerId).name },
      salon: salonFrom(salon, rights.listOf(ownerId)),
    });
  });
}
