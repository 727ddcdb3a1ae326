import { z } from 'zod';
import type { FoundPlayer, FoundPlayers } from '../../shared/protocol/people';
import { nameKey } from '../accounts/records';
import { parse, Refusal } from '../core/http';
import type { Services } from '../services';
import type { Allows } from './privacy';

const PAGE = 20;
const TEXT_LENGTH = 'Saisissez de 2 à 40 caractères.';

const search = z.object({
  q: z.string().trim().min(2, TEXT_LENGTH).max(40, TEXT_LENGTH),
  cursor: z.coerce.number().int().min(0).default(0),
});

interface Row {
  id: string;
  bio: string | null;
  languages: string | null;
}

/** Players are found by their name, if they want that, and always by their friend code. */
export function registerPlayerSearch(
  { api, store, sessions, profiles, relations }: Services,
  allows: Allows,
  onlinePlayers: () => Set<string>,
): void {
  const { requirePlayer, requireConfirmed, accountOf } = sessions;
  const { personOf, showPhotos } = profiles;
  const select = `
    SELECT id, profile ->> 'bio' AS bio, profile ->> 'languages' AS languages FROM players
    WHERE id != @viewerId AND NOT EXISTS (SELECT 1 FROM blocks
      WHERE (player_id, blocked_id) IN (VALUES (@viewerId, id), (id, @viewerId)))`;
  const findByCode = store.prepare(`${select} AND friend_code = @code`);
  // Guests who never chose a name all bear the same one. Names are looked up by their beginning, in an index: every
  // table waits while the server searches.
  const findByName = store.prepare(`${select}
      AND name != 'Joueur' AND name_key >= @key AND name_key < @key || char(0x10ffff)
      AND CASE coalesce(profile ->> '$.privacy.search', 'everyone')
        WHEN 'everyone' THEN 1
        WHEN 'friends' THEN EXISTS (SELECT 1 FROM friendships WHERE player_id = @viewerId AND friend_id = id)
      END
    ORDER BY name_key, id LIMIT ${PAGE + 1} OFFSET @cursor`);
  const { areFriends, relationOf } = relations;

  showPhotos((viewerId, id) => areFriends(viewerId, id) || allows(id, 'photo', viewerId));

  api.get('/v1/players/search', requirePlayer, requireConfirmed, (c) => {
    const { q, cursor } = parse(search, c.req.query());
    const viewerId = c.get('playerId');
    if (!accountOf(viewerId)) {
      throw new Refusal(403, 'Connectez-vous à un compte pour rechercher ou inviter un joueur.');
    }
    const code = q.replace(/\s/g, '').toUpperCase();
    const rows = findByName.all({ viewerId, key: nameKey(q), cursor }) as Row[];
    const known = cursor === 0 ? (findByCode.all({ viewerId, code }) as Row[]) : [];
    const online = onlinePlayers();
    const players = [...known, ...rows.slice(0, PAGE)].map(({ id, bio, languages }): FoundPlayer => {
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
