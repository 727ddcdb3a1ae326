/*
 * Plays the card game without a page: the page functions are replaced by a small recorder, the
 * clock is simulated, and the shared match is inspected after each move. One group lets robots
 * finish whole tournaments from fixed seeds; the others set up a position, make one or a few moves
 * and compare the table, the hands or the turn. Because the tests share one appState, each begins
 * by calling position to lay out its own situation. Dialogs are answered by pressing a recorded
 * action, found by part of its label.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { startTutorialDrill } from './drills';
import { position } from './fixtures';
import { startNewMatch } from './match';
import type { DialogAction } from './page';
import { executeBotTurn, handleHumanDrawClick, handleHumanPlaySelected } from './players';
import { executePlayCards } from './plays';
import { appState, type Card, type DrillId, type Rules } from './state';

/**
 * Created with vi.hoisted because vi.mock is moved above the imports; an ordinary constant would
 * not exist yet when the mock's factory runs.
 */
const page = vi.hoisted(() => ({ title: '', speech: '', actions: [] as DialogAction[] }));

vi.mock('./page', () => ({
  openModal: (title: string, _: string, actions: DialogAction[]) => Object.assign(page, { title, actions }),
  closeModal: () => Object.assign(page, { title: '', actions: [] }),
  setPimloSpeech: (speech: string) => Object.assign(page, { speech }),
  renderAll() {},
  saveOfflineState() {},
  switchTab() {},
  updateStatsUI() {},
  updateTutorialProgressUI() {},
}));

/**
 * Kept for the whole run, which works only as long as the code under test changes the match in
 * place and does not replace it.
 */
const { match } = appState;
/**
 * Throws when no action bears the label, so a dialog that is missing or worded differently fails
 * the test.
 */
const press = (label: string) => page.actions.find((action) => action.label.includes(label))!.onClick();
const names = (cards: Card[]) => cards.map(({ rank, suitSymbol }) => rank + suitSymbol).join(' ');
const logged = () => match.publicLog.map((entry) => entry.slice(11)).join('\n');

beforeEach(() => {
  vi.useFakeTimers();
  // The recorder outlives a test, and a title left over from the previous one would look like an
  // open dialog.
  page.title = '';
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** A small generator, so that a failing tournament can be played again. */
function seedRandom(seed: number): void {
  let state = seed;
  vi.spyOn(Math, 'random').mockImplementation(() => {
    // A multiplicative generator: the same seed gives the same series. The product stays below
    // 2^53, so it is exact. The seed must not be 0 or a multiple of the modulus, which would give
    // 0 for ever.
    state = (state * 48271) % 2147483647;
    return state / 2147483647;
  });
}

/** Every card of the packs is in one place, once. */
function expectAllCards(): void {
  const cards = [
    ...match.bank,
    ...match.discardPile,
    match.referenceCard!,
    ...match.players.flatMap(({ hand }) => hand),
  ];
  // The set compares objects, so a card held in two places makes it smaller than the list. The
  // remainder by 54 then shows whether a card has been lost.
  expect(new Set(cards).size).toBe(cards.length);
  expect(cards.length % 54).toBe(0);
}

// The third case needs added packs: 20 hands of 10 and the opening card take 201 cards, and four
// packs are the first to leave any, 216 − 201 = 15.
it.each<[seed: number, rules: Partial<Rules>]>([
  [1, {}],
  [2, { playerCount: 2 }],
  [3, { playerCount: 20, cardsPerPlayer: 10 }],
  [4, { playerCount: 7, twoWild: true, finishOnSpecial: false, playDrawnCard: false }],
  [5, { playerCount: 5, mixedPenalties: false, penalty7: 8, penaltyJoker: 12, safeStartCard: false }],
  [6, { playerCount: 6, kingDefense: false, queenDefense: false, jackDefense: false }],
  [7, { playerCount: 8, cardsPerPlayer: 2, twoWild: true }],
  [8, { playerCount: 12, finishOnSpecial: false, safeStartCard: false }],
])('robots play tournament %i to its winner', (seed, rules) => {
  // Called for its rules; the hand and the reference are replaced by the deal that follows.
  position({ hands: ['5♥'], reference: '5♥', rules });
  seedRandom(seed);
  // A copy, since the counters are raised in place and the original would end up compared with
  // itself.
  const before = { ...appState.profile.stats };
  startNewMatch();
  const seats = match.players.length;
  // The human's chair is played for them, but their questions are still theirs to answer.
  match.players[0]!.tempBotRelay = true;
  // The relay is switched on after the deal has given the turn, so the first move is made by hand;
  // later ones come from timers.
  executeBotTurn(match.players[0]!);
  for (let move = 0; !page.title.includes('Fin du Tournoi'); move++) {
    // Stops a tournament that would never end, and shows the tail of the log when it does.
    expect(move, logged().slice(-2000)).toBeLessThan(20_000);
    expectAllCards();
    // Odd moves answer and even moves decline, so that both ways out of the question can occur.
    if (page.title.includes('DOUBLE ZOBRA')) press(move % 2 ? 'Répondre' : 'Laisser');
    else if (page.title) press('Distribuer');
    else vi.advanceTimersToNextTimer();
  }
  // A round eliminates one player: 20 seats take 19 rounds and leave one winner.
  expect(match.roundNumber).toBe(seats - 1);
  expect(match.players.filter(({ status }) => status === 'ELIMINATED')).toHaveLength(seats - 1);
  const { games, rounds } = appState.profile.stats;
  expect([games, rounds]).toEqual([before.games + 1, before.rounds + seats - 1]);
  // A robot's move still waiting here would act on a finished match.
  expect(vi.getTimerCount()).toBe(0);
});

const jokerAttack = { activePenalty: 4, penaltySourceType: 'JOKER', penaltyHasJoker: true } as const;

/** The human lays the first cards of the hand; then the table and the seat whose turn it is. */
it.each<[what: string, from: Parameters<typeof position>[0], count: number, table: object, turn: number]>([
  [
    'two 7s attack with both',
    { hands: ['7♥ 7♠ 2♥ 3♥', '9♣ 4♦', '9♦ 4♥'], reference: '5♥' },
    2,
    { activePenalty: 4, penaltySourceType: '7', penaltyHasJoker: false },
    1,
  ],
  [
    'a joker on top of a 7 makes it a joker’s attack',
    { hands: ['JOKER♠ 2♥ 3♥', '9♣ 4♦', '9♦ 4♥'], reference: '7♥', activePenalty: 2, penaltySourceType: '7' },
    1,
    { activePenalty: 6, penaltySourceType: 'JOKER', penaltyHasJoker: true },
    1,
  ],
  [
    'a chain of aces closed by a 7 attacks once',
    { hands: ['A♥ A♠ 7♠ 3♥', '9♣ 4♦'], reference: '5♥' },
    3,
    { activePenalty: 2, activeAceBlocks: 0 },
    1,
  ],
  [
    'a Jack cancels a joker and asks for a suit',
    { hands: ['J♠ 2♥ 3♥', '9♣ 4♦', '9♦ 4♥'], reference: 'JOKER♥', ...jokerAttack },
    1,
    { activePenalty: 0, penaltySourceType: null, demandedSuit: 'hearts', freePlay: false },
    1,
  ],
  [
    'a last Jack leaves the next player free',
    { hands: ['J♥', '9♣ 4♦', '9♦ 4♥'], reference: '5♥', demandedSuit: 'hearts' },
    1,
    { demandedSuit: null, freePlay: true },
    1,
  ],
  [
    'a last King passes the penalty on',
    { hands: ['K♠', '9♣ 4♦', '9♦ 4♥'], reference: 'JOKER♥', ...jokerAttack },
    1,
    jokerAttack,
    1,
  ],
  [
    'a wild 2 changes nothing on the table',
    {
      ...{ hands: ['2♠ 2♥ 3♥', '9♣ 4♦', '9♦ 4♥'], reference: 'J♥', demandedSuit: 'diamonds' },
      rules: { twoWild: true },
    },
    1,
    { referenceCard: { rank: 'J' }, underPileCard: { rank: '2' }, demandedSuit: 'diamonds' },
    1,
  ],
  [
    'a last ace blocks nobody once two are left',
    { hands: ['A♥', '9♣ 4♦', '9♦ 4♥'], reference: '5♥' },
    1,
    { activeAceBlocks: 0, observedPlayerId: 'p_bot_1' },
    1,
  ],
])('a play: %s', (_, from, count, table, turn) => {
  const [human] = position(from);
  executePlayCards(human!, human!.hand.slice(0, count));
  // Only the fields named by the case are compared. The penalties add up: a 7 for 2 with a joker
  // for 4 on top gives 6.
  expect(match).toMatchObject({ ...table, currentTurnIdx: turn });
});

it('makes an ace block cost as many turns as there are aces', () => {
  const seats = position({
    hands: ['A♣ A♠ 2♥ 3♥', '9♣ 4♦ 5♦', '9♦ 4♥ 5♥', '8♦ 8♥ 10♥'],
    reference: '3♣',
    rules: { maxAcesMultiplayer: 2 },
  });
  executePlayCards(seats[0]!, seats[0]!.hand.slice(0, 2));
  expect(logged()).toContain(
    'p_bot_1 ne possède pas d’As pour contrer et passe son tour (blocage de 2 tour(s))',
  );
  const turns = [match.currentTurnIdx];
  while (turns.length < 7) {
    // Lays a card from the bank, not from a hand, so that no player runs out while the turns are
    // being counted.
    executePlayCards(match.players[match.currentTurnIdx]!, [match.bank.pop()!]);
    turns.push(match.currentTurnIdx);
  }
  // Seat 1 owes two turns: the first is missed before seat 2 plays, the second between the 0 and
  // the 2 in the middle. It plays on the third occasion.
  expect(turns).toEqual([2, 3, 0, 2, 3, 0, 1]);
});

it('a last ace wins no duel', () => {
  const [human] = position({ hands: ['A♥', '9♣ 4♦'], reference: '5♥' });
  executePlayCards(human!, human!.hand);
  // The hand was emptied by the ace, yet the player stays in the round with one new card.
  expect(human).toMatchObject({ status: 'ACTIVE', hand: [{ rank: '8' }] });
  expect(logged()).toContain('p_human annonce TINKA');
});

it.each([
  ['JOKER♥', '5♥', {}],
  ['2♥', '5♠', { twoWild: true }],
])('a last %s answered by a last card lets the duel go on', (last, reference, rules) => {
  const [human, robot] = position({ hands: [last, 'K♠'], reference, rules });
  match.selectedCardIds = [human!.hand[0]!.id];
  handleHumanPlaySelected();
  // The King answers either way: as a defence against the joker, or as a spade on the 5♠ that a
  // wild 2 leaves in view. Both players then hold two new cards and the first to finish has the
  // turn.
  expect([names(human!.hand), names(robot!.hand)]).toEqual(['8♠ 8♣', '6♠ 6♣']);
  expect(match).toMatchObject({
    ...{ activePenalty: 0, referenceCard: { rank: 'K' }, underPileCard: null },
    ...{ currentTurnIdx: 0, selectedCardIds: [] },
  });
});

/** What a robot lays from its hand, and what it asks for. */
it.each<[what: string, from: Parameters<typeof position>[0], laid: string, table?: object]>([
  [
    'the first defence of its hand',
    { hands: ['9♠ K♦ 7♣', '4♦ 5♦', '4♥ 5♥'], reference: '7♥', activePenalty: 2, penaltySourceType: '7' },
    'K♦',
  ],
  [
    'a Jack for the suit it holds most of',
    { hands: ['J♣ 3♥ 5♥ 2♠', '4♦ 5♦', '4♥ 5♥'], reference: 'JOKER♥', ...jokerAttack },
    'J♣',
    { demandedSuit: 'hearts' },
  ],
  [
    'a Jack for the suit that comes first among equals',
    { hands: ['J♣ 3♥ 5♠', '4♦ 5♦', '4♥ 5♥'], reference: 'JOKER♥', ...jokerAttack },
    'J♣',
    { demandedSuit: 'clubs' },
  ],
  [
    'a Jack for the suit of its next card',
    { hands: ['J♣ J♦ 8♠', '4♦ 5♦', '4♥ 5♥'], reference: '9♣' },
    'J♣',
    { demandedSuit: 'diamonds' },
  ],
  ['an ace with its companion in a duel', { hands: ['A♥ 3♠ 9♥', '4♦ 5♦'], reference: '4♥' }, 'A♥ 9♥'],
  ['no lone ace in a duel', { hands: ['A♥ 9♠ 3♣', '4♦ 5♦'], reference: '4♥' }, ''],
  [
    'no last ace where no power ends a hand',
    {
      ...{ hands: ['A♥', '4♦ 5♦', '4♥ A♦'], reference: 'A♣', activeAceBlocks: 1 },
      rules: { finishOnSpecial: false },
    },
    '',
    { activeAceBlocks: 0 },
  ],
])('a robot lays %s', (_, from, laid, table = {}) => {
  const [robot] = position(from);
  const before = [...robot!.hand];
  executeBotTurn(robot!);
  expect(names(before.filter((card) => !robot!.hand.includes(card)))).toBe(laid);
  // An empty text means that nothing was laid and one card drawn. It needs its own branch because
  // splitting it still yields one element.
  expect(robot!.hand.length).toBe(laid ? before.length - laid.split(' ').length : before.length + 1);
  expect(match).toMatchObject(table);
});

it('asks for the colour of the joker whose penalty was paid', () => {
  const [human] = position({ hands: ['5♥', '4♦ 5♦', '4♥ 5♥'], reference: 'JOKER♠', ...jokerAttack });
  handleHumanDrawClick();
  // One card held and four paid for the joker make five.
  expect(human!.hand).toHaveLength(5);
  expect(match).toMatchObject({ activePenalty: 0, jokerColorConstraint: 'black', currentTurnIdx: 1 });
  handleHumanDrawClick();
  expect(page.speech).toBe('Patiente un instant : ce n’est pas ton tour d’agir.');
});

it('offers to play the card just drawn, and draws only once', () => {
  const [human] = position({ hands: ['5♥', '4♦ 5♦', '4♥ 5♥'], reference: '9♠' });
  handleHumanDrawClick();
  handleHumanDrawClick();
  // The second click adds nothing: one 5♥ and a single drawn card.
  expect(names(human!.hand)).toBe('5♥ 8♠');
  expect(page.speech).toContain('Tu as déjà pioché une carte ce tour-ci');
  // No card is selected by the test, so this passes only if drawing has already selected the 8♠,
  // which follows the 9♠ by suit.
  handleHumanPlaySelected();
  expect(match).toMatchObject({ referenceCard: { rank: '8' }, currentTurnIdx: 1, justDrewCardId: null });
});

it.each<[DrillId, play: string, question: string, turn: number, penalty: number]>([
  ['drill7', 'JOKER🃏', '', 1, 6],
  ['drillKing', 'K♦', '', 1, 4],
  ['drillQueen', 'Q♠', 'Sofia', 2, 6],
  ['drillDuelAce', 'A♥ A♠ 9♠', '', 0, 0],
])('exercise %s is passed once by its move, and play goes on', (id, play, question, turn, penalty) => {
  position({ hands: ['5♥'], reference: '5♥' });
  // Cloned before the exercise, to show at the end that exercises leave the player's statistics
  // alone.
  const { stats } = structuredClone(appState.profile);
  startTutorialDrill(id);
  const { hand } = match.players[0]!;
  match.selectedCardIds = play.split(' ').map((name) => hand.find((card) => names([card]) === name)!.id);
  handleHumanPlaySelected();
  if (question) press(question);
  expect(page.title).toBe('🎓 Exercice Pimlo Validé !');
  expect(appState.completedDrills[id]).toBe(true);
  press('Continuer');
  expect(match).toMatchObject({ currentTurnIdx: turn, activePenalty: penalty });
  // The last exercise empties the hand, which wins its duel.
  expect(page.title).toBe(
    id === 'drillDuelAce' ? '🏆 Fin du Tournoi — Vainqueur : Vous (Élève en Duel)' : '',
  );
  if (id !== 'drillDuelAce') {
    // Another move after the exercise was passed must not bring its dialog back.
    executePlayCards(match.players[0]!, match.players[0]!.hand.slice(0, 1));
    expect(page.title).toBe('');
  }
  expect(appState.profile.stats).toEqual(stats);
});
