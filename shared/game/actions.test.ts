/*
 * Runs the rule engine through whole sequences of moves, the details shown for a single play, and
 * the moves it must refuse. Positions and moves are written in a short card notation, which a
 * helper turns into real actions against the current hands. Accepted moves are judged by the
 * events and the state they leave, refused ones by their message. Each case builds its own
 * position, so the order of the cases does not matter.
 */
import { describe, expect, it } from 'vitest';
import { applyAction, type GameAction, type GameState, type Suit } from '.';
import { idsIn, type Position, position } from './fixtures';

/** Who acts and how: "draw", "pass", "nextRound" or the cards to play, with a suit or a target. */
type Step = [playerId: string, move: string, choice?: { suit?: Suit; targetId?: string }];

/**
 * Card names are looked up in the hand as it stands at this step, so a card drawn earlier in a
 * story can be played later by name. No version is sent, which leaves the check for outdated
 * actions to a test of its own.
 */
function act(game: GameState, [playerId, move, choice]: Step): GameState {
  // An empty move is none of the three words and therefore becomes a play without cards, which the
  // refusal asking to select a card relies on.
  const action = ['draw', 'pass', 'nextRound'].includes(move)
    ? { type: move }
    : { type: 'play', cardIds: idsIn(game, playerId, move), ...choice };
  return applyAction(game, playerId, action as GameAction);
}

/**
 * Events pile up from one action to the next, so the last state of a story holds the texts of all
 * its steps.
 */
const log = (game: GameState) => game.events.map(({ text }) => text);
/**
 * Counts follow the order of the seats and not the order of play; a player who is out still has a
 * place, with 0.
 */
const counts = (game: GameState) => game.players.map(({ hand }) => hand.length);

/**
 * The log must be complete, whereas "after" names only the fields that matter to the story. Hand
 * sizes are left out where they add nothing.
 */
interface Story {
  title: string;
  from: Position;
  steps: Step[];
  log: string[];
  after: Partial<GameState>;
  hands?: number[];
}

/**
 * Amounts can be followed by hand. In the first story a 7 asks for 2 cards and the joker adds 4;
 * the king passes the 6 on, and P4 goes from 2 cards to 8. When 8 cards are due from a bank of 3,
 * the 4 cards under the top one are recycled: P1 receives 7, ends with 8 in hand, and the missing
 * one is cancelled rather than owed. Three or more hands keep a story out of the duel rules, which
 * change what a last card or an ace does.
 */
const stories: Story[] = [
  {
    title: 'a penalty grows, is passed on and is paid',
    from: { hands: ['7c 3h 4h', 'red 3h 4h', 'Kd 3d 4d', '9s 9d'], top: '5c' },
    steps: [
      ['P1', '7c'],
      ['P2', 'red'],
      ['P3', 'Kd'],
      ['P4', 'draw'],
    ],
    log: [
      'P1 pose 7 ♣.',
      'P2 pose Joker rouge.',
      'P3 pose Roi ♦.',
      'P3 transmet la pénalité de 6 cartes au joueur suivant.',
      'P4 pioche 6 cartes de pénalité.',
    ],
    after: { currentPlayerId: 'P1', attack: null },
    hands: [2, 2, 2, 8],
  },
  {
    title: 'a queen reaches a target who should have skipped, and play goes on after the target',
    from: {
      hands: ['Qd 3h 4h', '3d 4d', '5d 6d', '8d 9d'],
      attack: { amount: 4, hasJoker: true, lastRank: 'JOKER', sourceId: 'P4' },
      skips: { P3: 2 },
    },
    steps: [
      ['P1', 'Qd', { targetId: 'P3' }],
      ['P3', 'draw'],
    ],
    log: ['P1 pose Reine ♦.', 'P1 dirige la pénalité vers P3.', 'P3 pioche 4 cartes de pénalité.'],
    after: { currentPlayerId: 'P4', attack: null },
    hands: [2, 2, 6, 2],
  },
  {
    title: 'a jack cancels a penalty and asks for a suit',
    from: {
      hands: ['Jd 3h 4h', '3s 4d', '5d 6d'],
      attack: { amount: 2, hasJoker: false, lastRank: '7', sourceId: 'P3' },
    },
    steps: [['P1', 'Jd', { suit: 'spades' }]],
    log: ['P1 pose Valet ♦.', 'P1 a contré la pénalité avec un valet.', 'P1 demande la famille Pique.'],
    after: { currentPlayerId: 'P2', attack: null, requiredSuit: 'spades' },
  },
  {
    title: 'an ace skips a player without an ace',
    from: { hands: ['Ac 3h 4h', '3s 4d', '5d 6d'] },
    steps: [['P1', 'Ac']],
    log: ['P1 pose As ♣.', 'P2 est sauté automatiquement par l’As (1 tour).'],
    after: { currentPlayerId: 'P3', aceAttack: null },
  },
  {
    title: 'an answered ace blocks for two turns, the second of which is lost later',
    from: { hands: ['Ac 3c 4s 8c', 'As 3s 4c 5s', 'Ad 5s 6d'] },
    steps: [
      ['P1', 'Ac'],
      ['P2', 'As'],
      ['P3', 'pass'],
      ['P1', '4s'],
      ['P2', '3s'],
    ],
    log: [
      'P1 pose As ♣.',
      'P2 pose As ♠.',
      'P3 est bloqué pendant 2 tours.',
      'P1 pose 4 ♠.',
      'P2 pose 3 ♠.',
      'P3 passe un tour (0 restant).',
    ],
    after: { currentPlayerId: 'P1', aceAttack: null },
  },
  {
    title: 'a duel ace with a companion hits like the companion',
    from: { hands: ['As Ah red 9d 8d', '3d 4d'], top: '5s' },
    steps: [['P1', 'As Ah red']],
    log: ['P1 pose As ♠ → As ♥ → Joker rouge.'],
    after: {
      currentPlayerId: 'P2',
      attack: { amount: 4, hasJoker: true, lastRank: 'JOKER', sourceId: 'P1' },
    },
  },
  {
    title: 'a duel ace without a companion costs a card, and never ends the hand',
    from: { hands: ['As', '3d 4d'], top: '5s' },
    steps: [['P1', 'As']],
    log: ['P1 pose As ♠.', 'P1 pioche une carte pour accompagner son As. Son tour se termine.'],
    after: { currentPlayerId: 'P2', drawnCardId: null, phase: 'playing' },
    hands: [1, 2],
  },
  {
    title: 'a drawn card may be kept',
    from: { hands: ['3d 4d', '3d 4h'], bank: '9h 5h' },
    steps: [
      ['P1', 'draw'],
      ['P1', 'pass'],
    ],
    log: ['P1 pioche une carte.', 'P1 garde sa carte piochée.'],
    after: { currentPlayerId: 'P2', drawnCardId: null },
    hands: [3, 2],
  },
  {
    title: 'a drawn card that cannot be played ends the turn',
    from: { hands: ['3d 4d', '3d 4h'], bank: '9h' },
    steps: [['P1', 'draw']],
    log: ['P1 pioche une carte.'],
    after: { currentPlayerId: 'P2', drawnCardId: null },
  },
  {
    title: 'a wild 2 slides under a jack, whose suit stays required',
    from: {
      hands: ['2d 4d 5d', '3d 4h', '8h 9h'],
      top: 'Jh',
      requiredSuit: 'spades',
      rules: { twoWild: true },
    },
    steps: [['P1', '2d']],
    log: ['P1 pose 2 ♦ sous la pile.'],
    after: { currentPlayerId: 'P2', requiredSuit: 'spades' },
  },
  {
    title: 'a last jack leaves the next player free, and the round goes on',
    from: { hands: ['Jd', '3d 4h', '8h 9h', '8c 9c'] },
    steps: [['P1', 'Jd']],
    log: ['P1 pose Valet ♦.', 'P1 termine avec un valet : jeu libre.', 'Zobra ! P1 a terminé sa main.'],
    after: { currentPlayerId: 'P2', requiredSuit: null, freePlay: true, finishedIds: ['P1'] },
  },
  {
    title: 'a double empties a hand in one move and wins the tournament',
    from: { hands: ['5h 5d', '3d 4h'] },
    steps: [['P1', '5h 5d']],
    log: [
      'P1 pose 5 ♥ → 5 ♦.',
      'Tinka ! P1 a posé son avant-dernière carte.',
      'Zobra ! P1 a terminé sa main.',
      'P2 est éliminé de la prochaine manche.',
      'P1 remporte la partie !',
    ],
    after: { phase: 'tournamentOver', loserId: 'P2', winnerId: 'P1', eliminatedIds: ['P2'] },
  },
  {
    title: 'an answered duel finish deals two cards to each and goes on without a penalty',
    from: { hands: ['7c', 'red'], deckCount: 1 },
    steps: [
      ['P1', '7c'],
      ['P2', 'red'],
    ],
    log: [
      'P1 pose 7 ♣.',
      'Zobra ! P1 a vidé sa main. P2 peut encore poser sa dernière carte.',
      'P2 pose Joker rouge.',
      'Zobra ! P2 pose aussi sa dernière carte.',
      'Double Zobra ! Pimlo donne deux cartes à chacun. Le duel continue.',
      'Pimlo donne 2 cartes à P1 pour poursuivre le duel.',
      'Pimlo donne 2 cartes à P2 pour poursuivre le duel.',
    ],
    after: { currentPlayerId: 'P1', attack: null, duelFinish: null, phase: 'playing' },
    hands: [2, 2],
  },
  {
    title: 'a declined duel finish ends the round',
    from: { hands: ['5h', '5d', ''], eliminatedIds: ['P3'] },
    steps: [
      ['P1', '5h'],
      ['P2', 'pass'],
    ],
    log: [
      'P1 pose 5 ♥.',
      'Zobra ! P1 a vidé sa main. P2 peut encore poser sa dernière carte.',
      'P2 renonce à répondre au Zobra.',
      'P2 est éliminé de la prochaine manche.',
      'P1 remporte la partie !',
    ],
    after: { phase: 'tournamentOver', winnerId: 'P1', eliminatedIds: ['P3', 'P2'], duelFinish: null },
  },
  {
    title: 'nobody skips a turn in a duel, not even one owed from before',
    from: { hands: ['5h', '3h 4d', '8h 9h'], skips: { P3: 2 }, requiredSuit: 'hearts' },
    steps: [
      ['P1', '5h'],
      ['P2', '3h'],
    ],
    log: [
      'P1 pose 5 ♥.',
      'Zobra ! P1 a terminé sa main.',
      'P2 pose 3 ♥.',
      'Tinka ! P2 a posé son avant-dernière carte.',
    ],
    after: { currentPlayerId: 'P3', requiredSuit: null },
  },
  {
    title: 'a last ace gives the opponent no answer',
    from: { hands: ['5h', 'Ah', ''], finishedIds: ['P3'] },
    steps: [['P1', '5h']],
    log: ['P1 pose 5 ♥.', 'Zobra ! P1 a terminé sa main.', 'P2 est éliminé de la prochaine manche.'],
    after: { phase: 'roundOver', loserId: 'P2', winnerId: null, finishedIds: ['P3', 'P1'] },
  },
  {
    title: 'a penalty beyond the reserve recycles the discard and cancels the rest',
    from: {
      hands: ['3d', '4h 4d', '8h 9h'],
      bank: '3c 4c 5c',
      under: '9c 9d 9s 8s',
      attack: { amount: 8, hasJoker: true, lastRank: 'JOKER', sourceId: 'P3' },
    },
    steps: [['P1', 'draw']],
    log: [
      'Pimlo mélange les cartes jouées et reforme la banque. La dernière carte reste sur la table.',
      'P1 reçoit 7 cartes sur 8 demandées. La réserve est épuisée après recyclage : les 1 restantes sont annulées.',
      'P1 pioche 7 cartes de pénalité.',
    ],
    after: { currentPlayerId: 'P2', attack: null, drawPile: [] },
    hands: [8, 2, 2],
  },
  {
    title: 'an exhausted reserve gives no card and the turn moves on',
    from: { hands: ['3d', '4h 4d', '8h 9h'], bank: '' },
    steps: [['P1', 'draw']],
    log: [
      'P1 reçoit 0 carte sur 1 demandée. La réserve est épuisée après recyclage : les 1 restantes sont annulées.',
      'P1 ne peut piocher aucune carte : la réserve est épuisée.',
    ],
    after: { currentPlayerId: 'P2' },
  },
  {
    title: 'anybody may start the next round, which the next participant opens',
    from: {
      hands: ['', '4h', '', ''],
      phase: 'roundOver',
      eliminatedIds: ['P1'],
      round: 2,
      requiredSuit: 'hearts',
      freePlay: true,
    },
    steps: [['nobody', 'nextRound']],
    log: ['Manche 3 : 3 joueurs, 4 cartes chacun.'],
    after: { phase: 'playing', round: 3, currentPlayerId: 'P4', requiredSuit: null, freePlay: false },
    hands: [0, 4, 4, 4],
  },
];

describe('a story of the table', () => {
  it.each(stories)('$title', ({ from, steps, log: expected, after, hands }) => {
    const start = position(from);
    // Each step starts from the state that the step before returned. The index and the array that
    // reduce also passes are ignored by the helper.
    const end = steps.reduce(act, start);
    // The whole list is compared, so an extra, missing or misplaced event fails the story even
    // when the final state is right.
    expect(log(end)).toEqual(expected);
    // One accepted action raises the version by exactly one, whatever it sets off. The lone ace
    // that also skips P2 logs two events but still counts as a single step.
    expect(end).toMatchObject({ ...after, version: start.version + steps.length });
    if (hands) expect(counts(end)).toEqual(hands);
  });
});

// A play is described by its first event: a cue and an effect are added to it only when the card
// does something to the table.
describe('what the table needs to show a play', () => {
  const attack = { amount: 2, hasJoker: false, lastRank: '7', sourceId: 'P3' } as const;
  // P1 holds one card for each case and keeps six after playing, so no event about a nearly empty
  // hand comes up. The third hand gives the queen a target other than the next player.
  const hands = ['7c black Jd Kd Qd Ac 9c', 'Ad 4d', '5d 6d'];
  // The effect carries the amount after the play, beside the one before it where a penalty is
  // involved. A black joker on a penalty of 2 gives 2 + 4 = 6, and an ace on a block of 2 turns
  // gives 3. A king or a queen moves the same 2 cards to somebody else, and a jack brings them to
  // 0, with no target left to name.
  it.each<[string, Step, Position, object]>([
    [
      'attack',
      ['P1', '7c'],
      { hands },
      {
        cue: 'attack-seven',
        effect: { kind: 'attack', amount: 2, previousAmount: 0, attackRank: '7', targetId: 'P2' },
      },
    ],
    [
      'counterattack',
      ['P1', 'black'],
      { hands, attack },
      {
        cue: 'attack-joker',
        effect: { kind: 'counterattack', amount: 6, previousAmount: 2, attackRank: 'JOKER', targetId: 'P2' },
      },
    ],
    [
      'cancel',
      ['P1', 'Jd', { suit: 'hearts' }],
      { hands, attack },
      {
        cue: 'defense',
        effect: { kind: 'cancel', amount: 0, previousAmount: 2 },
      },
    ],
    [
      'transfer',
      ['P1', 'Kd'],
      { hands, attack },
      {
        cue: 'transfer',
        effect: { kind: 'transfer', amount: 2, previousAmount: 2, targetId: 'P2' },
      },
    ],
    [
      'redirect',
      ['P1', 'Qd', { targetId: 'P3' }],
      { hands, attack },
      {
        cue: 'redirect',
        effect: { kind: 'redirect', amount: 2, previousAmount: 2, targetId: 'P3' },
      },
    ],
    [
      'ace',
      ['P1', 'Ac'],
      { hands, aceAttack: { count: 2, targetId: 'P1', sourceId: 'P3' } },
      {
        cue: 'ace',
        effect: { kind: 'ace', amount: 3, targetId: 'P2' },
      },
    ],
    ['ordinary card', ['P1', '9c'], { hands }, {}],
  ])('%s', (_, step, from, shown) => {
    const game = position(from);
    const [event] = act(game, step).events;
    // The cards are taken from the state before the play, because they have left the hand in the
    // state that follows.
    const cards = game.players[0].hand.filter(({ id }) => idsIn(game, 'P1', step[1]).includes(id));
    // The text is compared with itself, since the stories already check the wording. Everything
    // else must match in full, so the row for an ordinary card proves that it gets neither cue nor
    // effect.
    expect(event).toEqual({ id: 1, text: event.text, kind: 'play', playerId: 'P1', cards, ...shown });
  });
});

// Three cards are due, but the bank is empty and only the two cards under the top one can be
// recycled. The table has to learn both numbers, 3 asked and 2 given, in order to show the
// shortage.
it('tells the table what a short reserve gave', () => {
  const attack = { amount: 3, hasJoker: false, lastRank: '7', sourceId: 'P3' } as const;
  const game = position({ hands: ['3d', '4h', '8h'], bank: '', under: '9c 9d', attack });
  // Both events about the draw name the same player and report the amount received, not the amount
  // requested.
  const shown = { playerId: 'P1', amount: 2 };
  // The order matters to whoever replays it: the discard is recycled first, then the shortage is
  // told, then the penalty counts as paid. An array is also matched by its length, so a fourth
  // event would fail.
  expect(act(game, ['P1', 'draw']).events).toMatchObject([
    { kind: 'recycle', amount: 2 },
    { ...shown, kind: 'system', cue: 'draw-shortage', requestedAmount: 3, receivedAmount: 2 },
    { ...shown, kind: 'penalty', effect: { kind: 'paid', amount: 2, requestedAmount: 3, targetId: 'P1' } },
  ]);
});

// Several rules can forbid the same move, so these cases also fix which one answers first.
// Changing the order of the checks in the engine can change the message that a player reads.
describe('a refused action', () => {
  const attack = { amount: 2, hasJoker: false, lastRank: '7', sourceId: 'P2' } as const;
  const aceAttack = { count: 1, targetId: 'P1', sourceId: 'P3' };
  // One large hand serves most rows, so that a move is refused by its rule and not because the
  // card is missing. It holds pairs, several aces and two red jokers for the rows about
  // combinations.
  const duel = ['Ac As 5s 5h 5d 6c Jc Jd red red 2c Qc', '3h 4h'];
  // The third hand is the only difference from the duel, which makes the number of players the
  // reason for the other answer.
  const three = [duel[0], duel[1], '3d 4d'];
  // P2 has emptied the hand and P1 is the one who may still answer. The row in which P2 acts sets
  // the current player as well, because the refusal about the turn would otherwise hide the one
  // about waiting.
  const duelFinish = { playerId: 'P2', responderId: 'P1' };

  // The same step can appear twice with different answers. Two jacks are refused as a defence of
  // more than one card while a penalty is open, and as a forbidden double without one. Two fives
  // are refused as a chain with three players in the game. Once P3 has finished, only two remain,
  // but the double stays reserved for rounds that began with two participants. A rule set to false
  // in a row turns off a move that the duel would otherwise allow.
  it.each<[string, Step, Position]>([
    ['Cette manche n’est pas terminée.', ['P1', 'nextRound'], { hands: duel }],
    ['La manche est terminée.', ['P1', 'draw'], { hands: duel, phase: 'roundOver' }],
    ['Ce n’est pas votre tour.', ['P2', 'draw'], { hands: duel }],
    [
      'Attendez la réponse de votre adversaire.',
      ['P2', 'pass'],
      { hands: duel, duelFinish, currentPlayerId: 'P2' },
    ],
    [
      'Posez votre dernière carte ou passez pour laisser la victoire à votre adversaire.',
      ['P1', 'draw'],
      { hands: ['5h', ''], duelFinish },
    ],
    [
      'Un As vous bloque : passez le tour ou répondez avec un As.',
      ['P1', 'draw'],
      { hands: three, aceAttack },
    ],
    ['Vous devez jouer ou piocher.', ['P1', 'pass'], { hands: duel }],
    ['Sélectionnez une carte.', ['P1', ''], { hands: duel }],
    ['Répondez à l’attaque avec une carte de défense autorisée.', ['P1', '5s'], { hands: duel, attack }],
    ['Répondez avec un As ou passez votre tour.', ['P1', '5s'], { hands: three, aceAttack }],
    ['Cette carte ne peut pas être posée.', ['P1', 'Qc'], { hands: duel, top: '8h' }],
    [
      'Le 2 passe-partout se pose seul et glisse sous la pile.',
      ['P1', '2c 5s'],
      { hands: duel, rules: { twoWild: true } },
    ],
    [
      'Posez une seule carte de défense pour transmettre ou bloquer.',
      ['P1', 'Jc Jd'],
      { hands: duel, attack },
    ],
    [
      'À plus de deux joueurs, posez une seule carte par tour, sans enchaînement.',
      ['P1', '5s 5h'],
      { hands: three },
    ],
    [
      'Les chaînes de plusieurs As sont désactivées.',
      ['P1', 'Ac As 5s'],
      { hands: duel, rules: { aceChainsAtTwo: false } },
    ],
    [
      'Une chaîne contient au maximum un As de chaque famille (quatre As).',
      ['P1', 'Ac Ac'],
      { hands: ['Ac Ac', '3h'] },
    ],
    [
      'Accompagnez le dernier As avec sa famille ou le joker de sa couleur.',
      ['P1', 'Ac red'],
      { hands: duel },
    ],
    [
      'La double pose est désactivée pour ce duel.',
      ['P1', '5s 5h'],
      { hands: duel, rules: { doubleAtTwo: false } },
    ],
    [
      'La double pose est réservée aux manches à deux participants.',
      ['P1', '5s 5h'],
      { hands: three, finishedIds: ['P3'] },
    ],
    ['À deux, posez au maximum deux cartes ordinaires.', ['P1', '5s 5h 5d'], { hands: duel }],
    ['En duel, doublez uniquement deux cartes de même valeur.', ['P1', '5s 6c'], { hands: duel }],
    ['Posez les jokers un par un.', ['P1', 'red red'], { hands: duel, top: '5h' }],
    ['Les Valets ne se doublent pas. Posez un seul Valet.', ['P1', 'Jc Jd'], { hands: duel }],
    [
      'Vous ne pouvez pas terminer avec cette carte spéciale.',
      ['P1', '7c'],
      { hands: ['7c', '3h'], rules: { finishSpecial: false } },
    ],
    ['Choisissez un adversaire encore en jeu.', ['P1', 'Qc', { targetId: 'P1' }], { hands: three, attack }],
    ['Choisissez la famille demandée par le valet.', ['P1', 'Jc'], { hands: duel }],
    [
      'Accompagnez l’As avec une carte de sa famille ou le joker de sa couleur.',
      ['P1', 'Ac'],
      { hands: duel },
    ],
  ])('%s', (message, step, from) => {
    // The name is checked with the message, so a crash inside the engine cannot pass for a
    // refusal. Matching the message as a property also demands the whole sentence, where a plain
    // string would accept a part of it.
    expect(() => act(position(from), step)).toThrow(expect.objectContaining({ name: 'RuleError', message }));
  });

  // These actions skip the helper, which could only build well-formed ones from cards in the
  // player's own hand. String receives the missing element first, so the list of thirteen holds
  // the same text thirteen times. It is still refused as an invalid selection, which shows that
  // this check runs before the one for duplicates. The last row names the 3 of hearts, which lies
  // in P2's hand.
  it.each<[string, unknown]>([
    ['La partie a évolué. Réessayez avec les cartes à jour.', { type: 'draw', version: 41 }],
    ['Sélection de cartes invalide.', { type: 'play', cardIds: '0-clubs-A' }],
    ['Sélection de cartes invalide.', { type: 'play', cardIds: Array.from({ length: 13 }, String) }],
    ['Une carte ne peut pas être posée deux fois.', { type: 'play', cardIds: ['0-clubs-A', '0-clubs-A'] }],
    ['Cette carte ne vous appartient pas.', { type: 'play', cardIds: ['0-hearts-3'] }],
  ])('from a careless client: %s', (message, action) => {
    // The cast lets shapes through that the type forbids, such as a text in place of the list of
    // cards.
    expect(() => applyAction(position({ hands: duel }), 'P1', action as GameAction)).toThrow(message);
  });

  // Drawing a playable card keeps the turn open, but narrows it to that one card or a pass.
  it('leaves only the drawn card to be played', () => {
    // The 5 of spades is the only card in the bank, so the draw is certain. The attempts below all
    // start from this one state, and a refused one leaves nothing behind for the next.
    const game = act(position({ hands: ['5h 5d', '3h 4h'], bank: '5s' }), ['P1', 'draw']);
    expect(() => act(game, ['P1', 'draw'])).toThrow(
      'Une carte a déjà été piochée. Jouez-la ou terminez votre tour.',
    );
    expect(() => act(game, ['P1', '5h'])).toThrow('Cette carte ne peut pas être posée.');
    // Two fives would be a legal double in a duel, so what stands in the way is that one of them
    // was in the hand before the draw.
    expect(() => act(game, ['P1', '5s 5h'])).toThrow(
      'Seule la carte qui vient d’être piochée peut être jouée.',
    );
    // Played alone, the drawn card is accepted and ends the turn, which proves that the refusals
    // above were about the choice of cards and not about the position.
    expect(act(game, ['P1', '5s'])).toMatchObject({ currentPlayerId: 'P2' });
  });
});
