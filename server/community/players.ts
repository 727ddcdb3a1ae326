/*
 * Answers searches for players by the beginning of the name or by friend code. The route checks
 * the query and the account, pageOf walks the name index from the cursor, and each hit is then
 * dressed with what its privacy choices let the viewer see. Hidden players are read and counted as
 * well, which bounds the work of one request; a page may therefore be short or even empty and
 * still have a nextCursor.
 */
import { z } from 'zod';
import type { FoundPlayer, FoundPlayers } from '../../shared/protocol/people';
import { nameKey } from '../accounts/records';
import { parse, Refusal } from '../core/http';
import { PLAYER } from '../core/limits';
import { playerLimit } from '../core/rate-limit';
import type { Services } from '../services';
import type { Allows } from './privacy';

const PAGE = 20;
/** So many names in a row may belong to players who want to be found by nobody before the answer breaks off. */
const MOST_LOOKED_AT = 1000;
const TEXT_LENGTH = 'Saisissez de 2 à 40 caractères.';

/**
 * Trimmed before it is measured, so spaces around a single letter do not make it long enough.
 */
const search = z.object({
  q: z.string().trim().min(2, TEXT_LENGTH).max(40, TEXT_LENGTH),
  cursor: z.string().default(''),
});

interface Row {
  id: string;
  key: string;
  isShown: 0 | 1;
  bio: string | null;
  languages: string | null;
}

/** Where the next page begins: behind this player, however many come before. */
const cursorBehind = ({ id, key }: Row) => `${id} ${key}`;
/**
 * The id stands first because a key may contain spaces: 'p7 jean paul' gives the id 'p7' and the
 * key 'jean paul'. An empty cursor gives two empty strings.
 */
const readCursor = (cursor: string) => {
  const [id = '', ...words] = cursor.split(' ');
  return { id, key: words.join(' ') };
};

/** Players are found by their name, if they want that, and always by their friend code. */
export function registerPlayerSearch(
  { api, store, sessions, profiles, relations, timers }: Services,
  allows: Allows,
  isOnline: (playerId: string) => boolean,
): void {
  const { requirePlayer, requireConfirmed, accountOf } = sessions;
  const { personOf, showPhotos } = profiles;
  const limitSearches = playerLimit(timers, PLAYER.searches);
  // In findByCode this filters rows; in findByName it is part of isShown, so blocked players still
  // come back as rows and are counted.
  const mayMeet = `
    id != @viewerId AND NOT EXISTS (SELECT 1 FROM blocks
      WHERE (player_id, blocked_id) IN (VALUES (@viewerId, id), (id, @viewerId)))`;
  const said = `profile ->> 'bio' AS bio, profile ->> 'languages' AS languages`;
  const findByCode = store.prepare(
    `SELECT id, ${said} FROM players WHERE friend_code = @code AND ${mayMeet}`,
  );
  // Guests who never chose a name all bear the same one. Names are looked up by their beginning, in an index: every
  // table waits while the server searches.
  const findByName = store.prepare(`
    SELECT id, name_key AS key, ${said}, ${mayMeet}
      AND CASE coalesce(profile ->> '$.privacy.search', 'everyone')
        WHEN 'everyone' THEN 1
        WHEN 'friends' THEN EXISTS (SELECT 1 FROM friendships WHERE player_id = @viewerId AND friend_id = id)
        ELSE 0
      END AS isShown
    FROM players
    WHERE name != 'Joueur' AND (name_key, id) > (@after, @afterId) AND name_key < @key || char(0x10ffff)
    ORDER BY name_key, id LIMIT ${MOST_LOOKED_AT}`);
  const { areFriends, relationOf } = relations;

  const pageOf = (viewerId: string, key: string, cursor: string) => {
    const last = readCursor(cursor);
    // A cursor that sorts before the key is ignored. For 'zoe' without a cursor the start is
    // ('zoe', ''), and since any id is greater than '', players called exactly that are included.
    const [after, afterId] = last.key >= key ? [last.key, last.id] : [key, ''];
    const found: Row[] = [];
    let lookedAt = 0;
    for (const row of findByName.iterate({ viewerId, key, after, afterId }) as Iterable<Row>) {
      lookedAt++;
      // The twenty-first match only proves that there is more. The cursor points behind the
      // twentieth, so that the next page begins with this one.
      if (row.isShown && found.length === PAGE) return { found, nextCursor: cursorBehind(found.at(-1)!) };
      if (row.isShown) found.push(row);
      // Points behind the last row read, shown or not; otherwise a long run of hidden players
      // would be read again and again.
      if (lookedAt === MOST_LOOKED_AT) return { found, nextCursor: cursorBehind(row) };
    }
    return { found };
  };

  showPhotos((viewerId, id) => areFriends(viewerId, id) || allows(id, 'photo', viewerId));

  api.get('/v1/players/search', requirePlayer, requireConfirmed, (c) => {
    const { q, cursor } = parse(search, c.req.query());
    const viewerId = c.get('playerId');
    if (!accountOf(viewerId)) {
      throw new Refusal(403, 'Connectez-vous à un compte pour rechercher ou inviter un joueur.');
    }
    limitSearches(c);
    // Codes are stored in capitals without spaces, so 'ab cd' is looked up as 'ABCD'.
    const code = q.replace(/\s/g, '').toUpperCase();
    const { found, nextCursor } = pageOf(viewerId, nameKey(q), cursor);
    // Just on the first page, or the same player would head every following one.
    const known = cursor ? [] : (findByCode.all({ viewerId, code }) as Row[]);
    const players = [...known, ...found].map(({ id, bio, languages }): FoundPlayer => {
      const { name, avatar, avatarRevision } = personOf(id);
      const showsPortrait = avatar !== 'photo' || allows(id, 'photo', viewerId);
      return {
        id,
        name,
        ...(showsPortrait && { avatar, avatarRevision }),
        relation: relationOf(viewerId, id),
        presence: allows(id, 'presence', viewerId) ? { online: isOnline(id) } : undefined,
        bio: bio || undefined,
        languages: languages || undefined,
        canInvite: allows(id, 'invites', viewerId),
      };
    });
    return c.json({ players, nextCursor } satisfies FoundPlayers);
  });
}
