import { z } from 'zod';
import type { FoundPlayer, FoundPlayers } from '../../shared/protocol/people';
import { nameKey } from '../accounts/records';
import type { Store } from '../database';
import { type Api, parse, Refusal } from '../http';
import type { Profiles } from '../profiles';
import type { Sessions } from '../sessions';
import type { Allows } from './privacy';
import type { Relations } from './relations';

const PAGE = 20;
const TEXT_LENGTH = 'Saisissez de 2 à 40 caractères.';

const search = z.object({
  q: z.string().trim().min(2, TEXT_LENGTH).max(40, TEXT_LENGTH),
  cursor: z.coerce.number().int().min(0).default(0),
});

/** Players are found by their name, if they want that, and always by their friend code. */
export function registerPlayerSearch(
  api: Api,
  store: Store,
  { requirePlayer, requireConfirmed, accountOf }: Sessions,
  { personOf, showPhotos }: Profiles,
  relations: Relations,
  allows: Allows,
  onlinePlayers: () => Set<string>,
): void {
  // Guests who never chose a name all bear the same one.
  const find = store.prepare(`
    SELECT id, profile ->> 'bio' AS bio, profile ->> 'languages' AS languages FROM players
    WHERE id != @viewerId
      AND (friend_code = @code OR (@key != '' AND instr(name_key, @key) > 0 AND name != 'Joueur'
        AND CASE coalesce(profile ->> '$.privacy.search', 'everyone')
          WHEN 'everyone' THEN 1
          WHEN 'friends' THEN EXISTS (SELECT 1 FROM friendships WHERE player_id = @viewerId AND friend_id = id)
        END))
      AND NOT EXISTS (SELECT 1 FROM blocks
        WHERE (player_id, blocked_id) IN (VALUES (@viewerId, id), (id, @viewerId)))
    ORDER BY friend_code IS @code DESC, instr(name_key, @key) = 1 DESC, name_key, id
    LIMIT ${PAGE + 1} OFFSET @cursor`);
  const { areFriends, relationOf } = relations;

  showPhotos((viewerId, id) => areFriends(viewerId, id) || allows(id, 'photo', viewerId));

  api.get('/v1/players/search', requirePlayer, requireConfirmed, (c) => {
    const { q, cursor } = parse(search, c.req.query());
    const viewerId = c.get('playerId');
    if (!accountOf(viewerId)) {
      throw new Refusal(403, 'Connectez-vous à un compte pour rechercher ou inviter un joueur.');
    }
    const code = q.replace(/\s/g, '').toUpperCase();
    const rows = find.all({ viewerId, code, key: nameKey(q), cursor }) as {
      id: string;
      bio: string | null;
      languages: string | null;
    }[];
    const online = onlinePlayers();
    const players = rows.slice(0, PAGE).map(({ id, bio, languages }): FoundPlayer => {
      const { name, avatar, avatarRevision } = personOf(id);
      const showsPortrait = avatar !== 'photo' || allows(id, 'photo', viewerId);
      return {
        id,
        name,
        ...(showsPortrait && { avatar, avatarRevision }),
        relation: relationOf(viewerId, id),
        presence: allows(id, 'presence', viewerId) ? { online: online.has(id) } : undefined,
        bio: bio || undefined,
        languages: languages || undefined,
        canInvite: allows(id, 'invites', viewerId),
      };
    });
    const reply: FoundPlayers = { players };
    if (rows.length > PAGE) reply.nextCursor = String(cursor + PAGE);
    return c.json(reply);
  });
}
