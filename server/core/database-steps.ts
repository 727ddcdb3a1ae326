/**
 * Steps that bring a database from one version to the next, in order. A step that has shipped is never
 * changed: the number of steps done is kept in the file.
 */
export const STEPS = [
  `CREATE TABLE players (
     id TEXT PRIMARY KEY,
     name TEXT NOT NULL,
     profile TEXT NOT NULL DEFAULT '{}',
     created_at INTEGER NOT NULL
   ) STRICT;
   CREATE TABLE tokens (
     digest TEXT PRIMARY KEY,
     player_id TEXT NOT NULL REFERENCES players (id) ON DELETE CASCADE,
     kind TEXT NOT NULL CHECK (kind IN ('session', 'recovery')),
     expires_at INTEGER NOT NULL
   ) STRICT;
   CREATE INDEX tokens_by_player ON tokens (player_id);`,
  `CREATE TABLE rooms (
     code TEXT PRIMARY KEY,
     record TEXT NOT NULL,
     saved_at INTEGER NOT NULL
   ) STRICT;`,
  // A move rewrites the fields that it changed, not the whole room.
  `DROP TABLE rooms;
   CREATE TABLE room_fields (
     code TEXT NOT NULL,
     field TEXT NOT NULL,
     value TEXT NOT NULL,
     PRIMARY KEY (code, field)
   ) STRICT;
   CREATE TABLE server_life (
     id INTEGER PRIMARY KEY,
     alive_at INTEGER NOT NULL
   ) STRICT;`,
  'CREATE INDEX tokens_by_end ON tokens (expires_at);',
  `CREATE TABLE photos (
     player_id TEXT PRIMARY KEY REFERENCES players (id) ON DELETE CASCADE,
     revision INTEGER NOT NULL,
     image BLOB NOT NULL
   ) STRICT;`,
  // A friendship stands in both directions; requests and blocks have one.
  `ALTER TABLE players ADD COLUMN friend_code TEXT;
   CREATE UNIQUE INDEX players_by_friend_code ON players (friend_code);
   CREATE TABLE friendships (
     player_id TEXT NOT NULL REFERENCES players (id) ON DELETE CASCADE,
     friend_id TEXT NOT NULL REFERENCES players (id) ON DELETE CASCADE,
     PRIMARY KEY (player_id, friend_id)
   ) STRICT, WITHOUT ROWID;
   CREATE INDEX friendships_by_friend ON friendships (friend_id);
   CREATE TABLE friend_requests (
     sender_id TEXT NOT NULL REFERENCES players (id) ON DELETE CASCADE,
     target_id TEXT NOT NULL REFERENCES players (id) ON DELETE CASCADE,
     sent_at INTEGER NOT NULL,
     PRIMARY KEY (sender_id, target_id)
   ) STRICT, WITHOUT ROWID;
   CREATE INDEX friend_requests_by_target ON friend_requests (target_id);
   CREATE TABLE blocks (
     player_id TEXT NOT NULL REFERENCES players (id) ON DELETE CASCADE,
     blocked_id TEXT NOT NULL REFERENCES players (id) ON DELETE CASCADE,
     PRIMARY KEY (player_id, blocked_id)
   ) STRICT, WITHOUT ROWID;
   CREATE INDEX blocks_by_blocked ON blocks (blocked_id);`,
  // Codes belong to the session of one device, so that a single device can be disconnected.
  `CREATE TABLE sessions (
     id TEXT PRIMARY KEY,
     player_id TEXT NOT NULL REFERENCES players (id) ON DELETE CASCADE,
     platform TEXT NOT NULL,
     device TEXT,
     created_at INTEGER NOT NULL,
     seen_at INTEGER NOT NULL
   ) STRICT;
   CREATE INDEX sessions_by_player ON sessions (player_id);
   INSERT INTO sessions
     SELECT lower(hex(randomblob(16))), id, 'web', NULL, created_at, created_at FROM players
     WHERE id IN (SELECT player_id FROM tokens);
   ALTER TABLE tokens RENAME TO former_tokens;
   CREATE TABLE tokens (
     digest TEXT PRIMARY KEY,
     session_id TEXT NOT NULL REFERENCES sessions (id) ON DELETE CASCADE,
     kind TEXT NOT NULL CHECK (kind IN ('session', 'recovery')),
     expires_at INTEGER NOT NULL
   ) STRICT;
   INSERT INTO tokens
     SELECT digest, sessions.id, kind, expires_at FROM former_tokens JOIN sessions USING (player_id);
   DROP TABLE former_tokens;
   CREATE INDEX tokens_by_session ON tokens (session_id);
   CREATE INDEX tokens_by_end ON tokens (expires_at);`,
  `CREATE TABLE accounts (
     player_id TEXT PRIMARY KEY REFERENCES players (id) ON DELETE CASCADE,
     username TEXT NOT NULL UNIQUE,
     name_key TEXT NOT NULL UNIQUE,
     email TEXT NOT NULL UNIQUE COLLATE NOCASE,
     email_verified INTEGER NOT NULL DEFAULT 0,
     pending_email TEXT,
     password TEXT NOT NULL
   ) STRICT;`,
  `CREATE TABLE game_invitations (
     id TEXT PRIMARY KEY,
     sender_id TEXT NOT NULL REFERENCES players (id) ON DELETE CASCADE,
     target_id TEXT NOT NULL REFERENCES players (id) ON DELETE CASCADE,
     room_code TEXT NOT NULL,
     state TEXT NOT NULL CHECK (state IN ('pending', 'accepted', 'declined', 'cancelled')),
     created_at INTEGER NOT NULL
   ) STRICT;
   CREATE INDEX game_invitations_by_sender ON game_invitations (sender_id, created_at);
   CREATE INDEX game_invitations_by_target ON game_invitations (target_id, created_at);
   CREATE TABLE social_notices (
     id TEXT PRIMARY KEY,
     player_id TEXT NOT NULL REFERENCES players (id) ON DELETE CASCADE,
     actor_id TEXT NOT NULL REFERENCES players (id) ON DELETE CASCADE,
     type TEXT NOT NULL CHECK (type IN ('friend-request', 'friend-accepted', 'game-invitation')),
     invitation_id TEXT REFERENCES game_invitations (id) ON DELETE CASCADE,
     created_at INTEGER NOT NULL,
     read_at INTEGER
   ) STRICT;
   CREATE INDEX social_notices_by_player ON social_notices (player_id, created_at);
   CREATE INDEX social_notices_by_actor ON social_notices (actor_id);
   CREATE INDEX social_notices_by_invitation ON social_notices (invitation_id);
   CREATE TABLE salons (
     player_id TEXT PRIMARY KEY REFERENCES players (id) ON DELETE CASCADE,
     salon TEXT NOT NULL
   ) STRICT;
   CREATE TABLE reports (
     id TEXT PRIMARY KEY,
     reporter_id TEXT NOT NULL,
     reporter_name TEXT NOT NULL,
     target_id TEXT NOT NULL,
     target_name TEXT NOT NULL,
     category TEXT NOT NULL,
     detail TEXT NOT NULL,
     room_code TEXT NOT NULL,
     message_id TEXT NOT NULL,
     created_at INTEGER NOT NULL
   ) STRICT;
   CREATE TABLE traffic (
     day TEXT NOT NULL,
     kind TEXT NOT NULL,
     count INTEGER NOT NULL,
     PRIMARY KEY (day, kind)
   ) STRICT, WITHOUT ROWID;`,
  `CREATE TABLE support_requests (
     id TEXT PRIMARY KEY,
     player_id TEXT NOT NULL REFERENCES players (id) ON DELETE CASCADE,
     client_key TEXT NOT NULL,
     subject TEXT NOT NULL,
     category TEXT NOT NULL,
     body TEXT NOT NULL,
     created_at INTEGER NOT NULL,
     UNIQUE (player_id, client_key)
   ) STRICT;
   -- The team answers by the first eight characters.
   CREATE UNIQUE INDEX support_requests_by_reference ON support_requests (substr(id, 1, 8));
   CREATE TABLE support_replies (
     request_id TEXT NOT NULL REFERENCES support_requests (id) ON DELETE CASCADE,
     client_key TEXT NOT NULL,
     body TEXT NOT NULL,
     created_at INTEGER NOT NULL,
     PRIMARY KEY (request_id, client_key)
   ) STRICT;
   CREATE TABLE read_announcements (
     player_id TEXT NOT NULL REFERENCES players (id) ON DELETE CASCADE,
     announcement_id TEXT NOT NULL,
     PRIMARY KEY (player_id, announcement_id)
   ) STRICT, WITHOUT ROWID;
   CREATE TABLE accepted_documents (
     player_id TEXT NOT NULL REFERENCES players (id) ON DELETE CASCADE,
     document_id TEXT NOT NULL,
     accepted_at INTEGER NOT NULL,
     PRIMARY KEY (player_id, document_id)
   ) STRICT, WITHOUT ROWID;`,
  // Players are looked for without regard to capitals and accents.
  `ALTER TABLE players ADD COLUMN name_key TEXT NOT NULL DEFAULT '';
   UPDATE players SET name_key = lower(name);`,
  // An installation keeps its row when another player signs in there, and with it what it has shown.
  `CREATE TABLE notice_devices (
     id TEXT PRIMARY KEY,
     install_id TEXT NOT NULL UNIQUE,
     session_id TEXT REFERENCES sessions (id) ON DELETE SET NULL,
     token TEXT NOT NULL,
     is_blocked INTEGER NOT NULL,
     wants_system INTEGER NOT NULL,
     subscription TEXT,
     seen_at INTEGER NOT NULL
   ) STRICT;
   CREATE INDEX notice_devices_by_session ON notice_devices (session_id);
   CREATE TABLE notice_deliveries (
     device_id TEXT NOT NULL REFERENCES notice_devices (id) ON DELETE CASCADE,
     announcement_id TEXT NOT NULL,
     lease TEXT UNIQUE,
     channel TEXT NOT NULL,
     free_at INTEGER NOT NULL,
     shown_at INTEGER,
     PRIMARY KEY (device_id, announcement_id)
   ) STRICT;
   CREATE TABLE push_keys (
     public_key TEXT NOT NULL,
     private_key TEXT NOT NULL
   ) STRICT;`,
  `CREATE TABLE account_codes (
     player_id TEXT NOT NULL REFERENCES accounts (player_id) ON DELETE CASCADE,
     purpose TEXT NOT NULL,
     digest BLOB NOT NULL,
     tries INTEGER NOT NULL,
     expires_at INTEGER NOT NULL,
     PRIMARY KEY (player_id, purpose)
   ) STRICT;
   CREATE TABLE account_sections (
     player_id TEXT NOT NULL REFERENCES accounts (player_id) ON DELETE CASCADE,
     name TEXT NOT NULL,
     revision INTEGER NOT NULL,
     value TEXT NOT NULL,
     PRIMARY KEY (player_id, name)
   ) STRICT;
   ALTER TABLE players ADD COLUMN rounds INTEGER NOT NULL DEFAULT 0;
   CREATE TABLE finished_games (
     player_id TEXT NOT NULL REFERENCES players (id) ON DELETE CASCADE,
     won INTEGER NOT NULL,
     players INTEGER NOT NULL,
     at INTEGER NOT NULL
   ) STRICT;
   CREATE INDEX finished_games_by_player ON finished_games (player_id, at);`,
  `CREATE TABLE recordings (
     id INTEGER PRIMARY KEY,
     code TEXT NOT NULL,
     message_id TEXT NOT NULL,
     type TEXT NOT NULL,
     audio BLOB NOT NULL,
     UNIQUE (code, message_id)
   ) STRICT;`,
  `CREATE TABLE orders (
     id TEXT PRIMARY KEY,
     player_id TEXT NOT NULL REFERENCES players (id) ON DELETE CASCADE,
     idempotency_key TEXT NOT NULL,
     offer_id TEXT NOT NULL,
     offer_name TEXT NOT NULL,
     objects TEXT NOT NULL,
     total INTEGER NOT NULL,
     status TEXT NOT NULL,
     payment_key TEXT NOT NULL,
     payment_url TEXT,
     created_at INTEGER NOT NULL,
     changed_at INTEGER NOT NULL,
     UNIQUE (player_id, idempotency_key)
   ) STRICT;
   CREATE TABLE store_purchases (
     token_digest TEXT NOT NULL,
     product_id TEXT NOT NULL,
     player_id TEXT NOT NULL REFERENCES players (id) ON DELETE CASCADE,
     PRIMARY KEY (token_digest, product_id)
   ) STRICT, WITHOUT ROWID;
   CREATE INDEX store_purchases_by_player ON store_purchases (player_id);`,
  "CREATE INDEX players_by_name ON players (name_key, id) WHERE name != 'Joueur';",
  `CREATE TABLE damaged_rooms (
     found_at INTEGER NOT NULL,
     code TEXT NOT NULL,
     field TEXT NOT NULL,
     value TEXT NOT NULL
   ) STRICT;`,
  // A code counts on the device that asked for it. None is old enough to be kept.
  `DROP TABLE account_codes;
   CREATE TABLE account_codes (
     player_id TEXT NOT NULL REFERENCES accounts (player_id) ON DELETE CASCADE,
     purpose TEXT NOT NULL,
     device TEXT NOT NULL,
     digest BLOB NOT NULL,
     tries INTEGER NOT NULL,
     expires_at INTEGER NOT NULL,
     PRIMARY KEY (player_id, purpose, device)
   ) STRICT;
   CREATE TABLE account_devices (
     player_id TEXT NOT NULL REFERENCES accounts (player_id) ON DELETE CASCADE,
     installation TEXT NOT NULL,
     used_at INTEGER NOT NULL,
     PRIMARY KEY (player_id, installation)
   ) STRICT, WITHOUT ROWID;`,
  `CREATE TABLE account_looks (
     look TEXT NOT NULL,
     player_id TEXT NOT NULL REFERENCES accounts (player_id) ON DELETE CASCADE,
     PRIMARY KEY (look, player_id)
   ) STRICT, WITHOUT ROWID;
   CREATE INDEX account_looks_by_player ON account_looks (player_id);`,
  // What players cause is looked up, and what has become old is found, without reading whole tables.
  `CREATE INDEX social_notices_by_age ON social_notices (created_at);
   CREATE INDEX game_invitations_by_age ON game_invitations (created_at);
   CREATE INDEX notice_devices_by_age ON notice_devices (seen_at);
   CREATE INDEX notice_devices_by_subscription ON notice_devices (subscription) WHERE subscription IS NOT NULL;`,
  // A payment outlives the account of whoever made it: its money may still come, or have to go back. What was once
  // given up is asked about again.
  `ALTER TABLE orders RENAME TO former_orders;
   CREATE TABLE orders (
     id TEXT PRIMARY KEY,
     player_id TEXT REFERENCES players (id) ON DELETE SET NULL,
     idempotency_key TEXT NOT NULL,
     offer_id TEXT NOT NULL,
     offer_name TEXT NOT NULL,
     objects TEXT NOT NULL,
     total INTEGER NOT NULL,
     status TEXT NOT NULL,
     received INTEGER NOT NULL DEFAULT 0,
     doubt TEXT,
     payment_key TEXT NOT NULL,
     payment_url TEXT,
     created_at INTEGER NOT NULL,
     changed_at INTEGER NOT NULL,
     ask_at INTEGER,
     UNIQUE (player_id, idempotency_key)
   ) STRICT;
   INSERT INTO orders
     SELECT id, player_id, idempotency_key, offer_id, offer_name, objects, total, status,
       iif(status = 'paid', total, 0), iif(status = 'review', 'amount', NULL), payment_key, payment_url,
       created_at, changed_at, iif(status IN ('claimed', 'refunded'), NULL, created_at)
     FROM former_orders;
   DROP TABLE former_orders;
   -- Players and the team name an order by its first eight characters.
   CREATE UNIQUE INDEX orders_by_reference ON orders (substr(id, 1, 8));
   CREATE INDEX orders_by_asking ON orders (ask_at) WHERE ask_at IS NOT NULL;
   CREATE INDEX orders_claimed ON orders (offer_id) WHERE status = 'claimed';
   -- The store can only be asked again with the receipt itself.
   ALTER TABLE store_purchases ADD COLUMN receipt TEXT;
   ALTER TABLE store_purchases ADD COLUMN bought_at INTEGER NOT NULL DEFAULT 0;
   ALTER TABLE store_purchases ADD COLUMN ask_at INTEGER;
   CREATE INDEX store_purchases_by_asking ON store_purchases (ask_at) WHERE ask_at IS NOT NULL;`,
  // The objects that an order brings, each with its price then. Those that the player had are not among them.
  'ALTER TABLE orders ADD COLUMN given TEXT;',
  // A guest's recovery code once ended after 400 days, also while its guest went on playing.
  `UPDATE tokens SET expires_at = expires_at + 36500 * 86400000
   WHERE kind = 'recovery' AND expires_at > unixepoch() * 1000;`,
  // Pages ask every half minute how many games their player has won: the index alone answers.
  `DROP INDEX finished_games_by_player;
   CREATE INDEX finished_games_by_player ON finished_games (player_id, at, won);`,
  // The team's answers stay when the file in which they were written holds them no longer.
  `CREATE TABLE support_answers (
     request_id TEXT NOT NULL REFERENCES support_requests (id) ON DELETE CASCADE,
     written_at INTEGER NOT NULL,
     author TEXT,
     body TEXT NOT NULL,
     closes INTEGER NOT NULL,
     arrived_at INTEGER NOT NULL,
     PRIMARY KEY (request_id, written_at)
   ) STRICT;`,
  // What a report is about as it was then: players change their names, and rooms forget.
  `ALTER TABLE reports ADD COLUMN settled_at INTEGER;
   CREATE INDEX reports_by_reference ON reports (substr(id, 1, 8));
   CREATE INDEX reports_by_age ON reports (coalesce(settled_at, created_at));
   CREATE TABLE report_evidence (
     report_id TEXT PRIMARY KEY REFERENCES reports (id) ON DELETE CASCADE,
     size INTEGER NOT NULL,
     seen TEXT NOT NULL,
     photo BLOB
   ) STRICT;`,
  'CREATE TABLE priced_objects (id TEXT PRIMARY KEY) STRICT, WITHOUT ROWID;',
  // Paid orders that went missing with the data before a backup was restored.
  `CREATE TABLE lost_orders (
     id TEXT PRIMARY KEY,
     received INTEGER NOT NULL,
     told_at INTEGER NOT NULL
   ) STRICT;`,
  // Recordings from before belong to nobody, and are the first to go. The index spares reading through the sound.
  `ALTER TABLE recordings ADD COLUMN author_id TEXT NOT NULL DEFAULT '';
   CREATE INDEX recordings_by_author ON recordings (code, author_id, length(audio));`,
  `CREATE TABLE document_texts (
     document_id TEXT PRIMARY KEY,
     digest TEXT NOT NULL
   ) STRICT, WITHOUT ROWID;`,
  // When players were last here, also after they have signed out everywhere. Accounts once stayed for ever: for those
  // that don't any more, the time begins today.
  `ALTER TABLE players ADD COLUMN left_at INTEGER NOT NULL DEFAULT 0;
   UPDATE players SET left_at = unixepoch() * 1000 WHERE id IN (SELECT player_id FROM accounts);
   CREATE TRIGGER note_leaving AFTER DELETE ON sessions BEGIN
     UPDATE players SET left_at = max(left_at, OLD.seen_at) WHERE id = OLD.player_id;
   END;`,
  // Codes that are under way get the life that they have from now on.
  `CREATE TABLE wrong_codes (
     address TEXT NOT NULL,
     tried_at INTEGER NOT NULL
   ) STRICT;
   ALTER TABLE account_codes DROP COLUMN tries;
   UPDATE account_codes SET expires_at = expires_at + 50 * 60000;`,
  // Whoever has played before today counts as known. Nobody can say any more when that began for the others.
  `ALTER TABLE players ADD COLUMN first_round_at INTEGER;
   UPDATE players SET first_round_at = created_at WHERE rounds > 0;`,
  // The whole subscription took a page of its index for each device. Those from before get their mark when they register
  // again, as every page does that is open.
  `DROP INDEX notice_devices_by_subscription;
   ALTER TABLE notice_devices ADD COLUMN subscription_mark TEXT;
   CREATE INDEX notice_devices_by_subscription ON notice_devices (subscription_mark) WHERE subscription IS NOT NULL;
   CREATE INDEX notice_devices_of_nobody ON notice_devices (seen_at) WHERE session_id IS NULL;`,
  "ALTER TABLE accounts ADD COLUMN uploads TEXT NOT NULL DEFAULT '[]';",
  // A room in which nobody is stands here alone: it is found without reading them all. Authors may have left long ago.
  `CREATE TABLE room_people (
     id INTEGER PRIMARY KEY,
     player_id TEXT NOT NULL,
     code TEXT NOT NULL,
     is_here INTEGER NOT NULL,
     UNIQUE (player_id, code)
   ) STRICT;
   CREATE INDEX room_people_by_room ON room_people (code);
   INSERT OR IGNORE INTO room_people (player_id, code, is_here)
     SELECT coalesce(each.value ->> 'authorId', each.value ->> 'id'), code, field = 'participants'
     FROM room_fields, json_each(iif(json_valid(room_fields.value), room_fields.value, '[]')) AS each
     WHERE field IN ('participants', 'messages') AND each.type = 'object' AND each.value ->> 'bot' IS NULL
     ORDER BY field DESC;
   INSERT OR IGNORE INTO room_fields SELECT DISTINCT code, 'inviteCode', json_quote(code) FROM room_fields;
   INSERT OR IGNORE INTO room_fields SELECT DISTINCT code, 'entryRequests', '[]' FROM room_fields;
   INSERT OR IGNORE INTO room_fields
     SELECT DISTINCT code, 'listingId', json_quote(lower(hex(randomblob(9)))) FROM room_fields;
   CREATE INDEX rooms_by_invitation ON room_fields (value) WHERE field = 'inviteCode';
   CREATE INDEX rooms_by_stop ON room_fields (CAST(value AS INTEGER)) WHERE field = 'stoppedAt';
   CREATE INDEX rooms_by_use ON room_fields (CAST(value AS INTEGER)) WHERE field = 'usedAt';`,
  // A device goes with its owner, however old it is.
  'DROP INDEX notice_devices_by_age;',
];
