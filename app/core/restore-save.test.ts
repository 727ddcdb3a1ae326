/*
 * Checks how a stored save becomes the state the app starts with. Each case starts from one sound
 * save built around a dealt game, lays changes over it and turns it into JSON text. That text goes
 * through restoreSave and then initialState, so the expectations see the joint result: what was
 * dropped, what took its place and whether recoveredSave tells the player of a loss. The last two
 * tests go a step further and ask migrateServerState and initialSessionRoute what becomes of a
 * server's data and which page opens first.
 */
import { expect, it } from 'vitest';
import { createGame, type GameState } from '../../shared/game';
import { initialSessionRoute, initialState, migrateServerState } from './initial-state';
import { restoreSave } from './restore-save';

/**
 * The fixed seed gives the same deal on each run. The tests share this object, so the helpers
 * below spread it into new ones and leave it as it is.
 */
const dealt = createGame({
  players: ['you', 'a', 'b'].map((id) => ({ id, name: id, bot: id !== 'you' })),
  seed: 7,
});
/**
 * One sound card, repeated wherever a hand needs filling. Copies with the same id do no harm,
 * because isCard looks at each card by itself.
 */
const card = { id: '0-hearts-5', rank: '5' as const, suit: 'hearts' as const };

/** A save in which everything is as it should be, with the given fields over it. */
const save = (changes: object = {}) =>
  JSON.stringify({
    version: 1,
    profile: { name: 'Maud', avatar: 'jade' },
    stats: { played: 12, won: 5, rounds: 40, history: [], seen: [] },
    rulePresets: [{ name: 'Soirée' }],
    settings: { volume: 0.3, appearance: 'glass' },
    offline: dealt,
    offlineId: 'table-1',
    ...changes,
  });
/**
 * Null means that there is no save at all. That counts as an empty record and not as a loss,
 * unlike text that cannot be parsed.
 */
const start = (text: string | null) => initialState(restoreSave(text));

/**
 * Gives changes for save() and not a game: the dealt game with some fields replaced, under the key
 * where the save keeps it.
 */
const game = (changes: object) => ({ offline: { ...dealt, ...changes } });
/**
 * Sizes go by seat: hands(0, 2, 3) leaves 'you' without cards, gives 'a' two and 'b' three. Pass a
 * size for each seat, since Array(undefined) has length 1 and would deal one card.
 */
const hands = (...sizes: number[]) =>
  dealt.players.map((player, seat) => ({ ...player, hand: Array(sizes[seat]).fill(card) }));
/**
 * With one card for the responder this is a duel that isDuelFinish accepts: 'you' has an empty
 * hand, and 'a' is on turn with the card that may answer. The changes come last so that a case can
 * spoil one of these conditions.
 */
const duel = (responderCards: number, changes: object = {}) =>
  game({
    players: hands(0, responderCards, 3),
    currentPlayerId: 'a',
    duelFinish: { playerId: 'you', responderId: 'a' },
    ...changes,
  });

it('keeps a sound save whole', () => {
  const state = start(save());
  expect(state.offline).toEqual(expect.objectContaining({ seed: dealt.seed, drawPile: dealt.drawPile }));
  expect(state).toMatchObject({
    offlineId: 'table-1',
    settings: { volume: 0.3 },
    page: { recoveredSave: false },
  });
  // A first start gets the default profile and no game, and must not claim that something was
  // recovered.
  expect(start(null)).toMatchObject({
    page: { recoveredSave: false },
    profile: { name: 'Joueur' },
    offline: undefined,
  });
});

// Apart from the last, each row breaks one condition of isGame, such as the limits of 2 and 20
// players or the single card a responder must hold. The last row passes isGame, which looks at
// neither skipTurns nor aceAttack, so that game is refused later, on the way through initialState.
it.each<[string, object]>([
  ['one player', game({ players: hands(5, 0, 0).slice(0, 1) })],
  ['21 players', game({ players: Array(21).fill(dealt.players[0]) })],
  ['a hand that is no list', game({ players: [{ ...dealt.players[0], hand: null }, dealt.players[1]] })],
  ['an empty discard pile', game({ discard: [] })],
  ['a card of no known rank', game({ drawPile: [{ ...card, rank: '1' }] })],
  ['a card without suit', game({ drawPile: [{ ...card, suit: null }] })],
  ['an unknown phase', game({ phase: 'paused' })],
  ['an event without text', game({ events: [{ id: 1 }] })],
  ['a duel whose last answer could be two cards', duel(2)],
  ['a duel in which nobody is to answer', duel(1, { currentPlayerId: 'b' })],
  ['a duel against a player who is out', duel(1, { eliminatedIds: ['a'] })],
  [
    'turns that nobody will ever take',
    game({
      players: hands(1, 1, 1).map((player) => ({ ...player, skipTurns: 99_999 })),
      aceAttack: { count: 1, targetId: 'you', sourceId: 'a' },
    }),
  ],
])('drops a game with %s and nothing else', (_, broken) => {
  const state = start(save(broken));
  expect(state.offline).toBeUndefined();
  expect(state.page.recoveredSave).toBe(true);
  // The empty object matches whatever the preset holds, but the list must still have exactly one
  // entry.
  expect(state).toMatchObject({ profile: { name: 'Maud' }, stats: { played: 12 }, rulePresets: [{}] });
});

// Counterpart to the refused duels above: with one card in the responder's hand the same position
// survives, so it is not duels as such that are dropped.
it('keeps a duel that waits for its last answer', () => {
  expect(start(save(duel(1))).offline?.duelFinish).toEqual({ playerId: 'you', responderId: 'a' });
});

// The last column tells whether the loss is announced. A volume of 1.5 is dropped with the flag
// set, and the default 0.75 takes its place. A history that is no list becomes an empty one in
// repairQuietly, which leaves the flag alone.
it.each<[text: string | object, expected: object, recovered: boolean]>([
  ['{"profile":', { profile: { name: 'Joueur', avatar: 'gold' } }, true],
  ['[]', { stats: { played: 0 } }, true],
  ['42', { stats: { played: 0 } }, true],
  [{ settings: 'loud' }, { settings: { volume: 0.75 } }, true],
  [{ settings: { volume: 1.5, sound: 'yes' } }, { settings: { volume: 0.75, sound: true } }, true],
  [{ settings: { glassTransparency: 95 } }, { settings: { glassTransparency: 84 } }, true],
  [
    { settings: { animationSpeed: 'warp', botPace: 'warp', voiceMode: 'hold' } },
    { settings: { animationSpeed: 'normal', botPace: 'relaxed', voiceMode: 'open' } },
    false,
  ],
  [{ settings: { voiceChatVolume: 0.3 } }, { settings: { voiceChatVolume: 0.3 } }, false],
  [{ profile: { avatar: 'jade' } }, { profile: { name: 'Joueur', avatar: 'jade' } }, true],
  [{ stats: { played: 3, history: {}, seen: 1 } }, { stats: { played: 3, history: [], seen: [] } }, false],
  [
    { stats: { history: [null, { won: true, players: null }, { players: 4 }] } },
    { stats: { history: [{ players: 4 }] } },
    false,
  ],
  [
    { entitlements: [null, 'korvane.chair.royal'], catalogPublication: { items: [null] } },
    { entitlements: ['korvane.chair.royal'], catalogPublication: { items: [] } },
    false,
  ],
  [game({ turnClockState: { gameId: 'table-1' } }), { offline: { turnClockState: undefined } }, false],
  [{ auths: { a: { id: 'x' }, b: { token: 't' } } }, { auths: { b: { token: 't' } } }, false],
  [{ salonPresets: 'all of them', tutorial: [] }, { salonPresets: [], tutorial: 0 }, false],
  [{ spectatorRoom: { code: 'ab12cd' } }, { spectatorRoom: undefined }, false],
  [{ spectatorRoom: { code: 'AB12CD' } }, { spectatorRoom: { code: 'AB12CD' } }, false],
  [{ activeSession: 'AB12CD', server: 5, entitlements: {} }, { server: '', entitlements: [] }, false],
  [
    { salon: { table: 'table-of-nowhere', cardTier: 'tier_3_epic', objects: 5 } },
    { salon: { table: 'table-signature-casino', cardBack: 'tier_3_epic', objects: ['object-plant'] } },
    false,
  ],
  [{ salon: { table: 'table-ruby' } }, { salon: { table: 'table-signature-casino' } }, false],
  [
    { page: { busy: true, route: 'game' }, online: { connection: 'connected' } },
    { page: { busy: false, route: 'home' }, online: { connection: 'disconnected' } },
    false,
  ],
])('makes the best of %j', (text, expected, recovered) => {
  // A string is the stored text itself, for cases that are no save at all; an object is laid over
  // the sound save.
  const state = start(typeof text === 'string' ? text : save(text));
  expect(state).toMatchObject(expected);
  expect(state.page.recoveredSave).toBe(recovered);
});

it('cuts drafts that grew too long, and no configuration that came together from two devices', () => {
  const state = start(save({ feedbackDrafts: Array(40).fill({}), rulePresets: Array(13).fill({}) }));
  // Of 40 drafts 30 remain, while all 13 presets stay. The entries are alike, so this shows how
  // many are kept and not which.
  expect([state.feedbackDrafts.length, state.rulePresets.length]).toEqual([30, 13]);
});

it('gives the numbered robots of old saves a face and a name', () => {
  const [you, first, second] = dealt.players;
  // The first robot already has a face and takes the name that goes with it, 'leo' giving 'Léo'.
  // The second has none and receives both. The human player's entry must stay untouched.
  const players = [you, { ...first!, name: 'Robot 1', avatar: 'leo' }, { ...second!, name: 'Robot 2' }];
  const seats = start(save(game({ players }))).offline!.players;
  expect(seats.map(({ name, avatar }) => [name, avatar])).toEqual([
    ['you', undefined],
    ['Léo', 'leo'],
    ['Nova', 'nova'],
  ]);
});

it('goes on with the turn that a blocked player would lose anyway', () => {
  // The hands hold nothing but fives, so 'you' has no ace to set against the attack. Loading the
  // save passes the turn to 'a' and clears the attack.
  const blocked: GameState = {
    ...dealt,
    players: hands(3, 3, 3),
    currentPlayerId: 'you',
    aceAttack: { count: 1, targetId: 'you', sourceId: 'b' },
  };
  expect(start(save({ offline: blocked })).offline).toMatchObject({ currentPlayerId: 'a', aceAttack: null });
});

it('carries nothing of one server to another', () => {
  const mine = { server: 'https://a.example', code: 'AB12CD', mode: 'online' };
  const auths = { 'https://a.example': { id: 'me', token: 't' } };
  // Builds a new state for each use, because migrateServerState changes the one it is given. The
  // saved address ends in a slash and the one compared with it does not; that must not count as
  // another server.
  const moving = () =>
    start(
      save({ server: 'https://a.example/', activeSession: mine, lastRoom: 'AB12CD', ownedDecks: 3, auths }),
    );

  const staying = moving();
  expect(migrateServerState(staying, 'https://a.example')).toBe(false);
  // The running online session goes before the requested page 'rules'. Once it is marked as a
  // lobby, the online page opens instead of the game.
  expect(initialSessionRoute(staying, 'rules')).toEqual({
    route: 'game',
    mode: 'online',
    recoverCode: 'AB12CD',
  });
  staying.activeSession!.lobby = true;
  expect(initialSessionRoute(staying).route).toBe('online');

  const moved = moving();
  expect(migrateServerState(moved, 'https://b.example')).toBe(true);
  // The session, the last room and the 3 owned decks belong to the old server and fall back to
  // their defaults. The auths stay, since they are filed under the address of their server.
  expect(moved).toMatchObject({ activeSession: undefined, lastRoom: '', ownedDecks: 1, auths });
});

it('returns to a game that goes on, and only to that', () => {
  // With no online session in the state, only the offline game can lead away from the requested
  // 'rules'. A finished tournament or a withdrawn player leaves that page in place.
  const route = (offline: GameState) => initialSessionRoute({ server: '', offline }, 'rules').route;
  expect(route(dealt)).toBe('game');
  expect(route({ ...dealt, phase: 'tournamentOver' })).toBe('rules');
  const [you, ...others] = dealt.players;
  expect(route({ ...dealt, players: [{ ...you!, withdrawn: true }, ...others] })).toBe('rules');
});
