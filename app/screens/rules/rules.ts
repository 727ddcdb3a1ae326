/*
 * Builds the screen on which the rules of the next game are chosen: four collapsible groups, a way
 * on to the setup, the saved configurations and, for the host of a waiting room, a button to apply
 * the rules there. Everything is drawn from `state.rules`, and each select or switch names its
 * rule so that a change can be matched to it. Resetting is the one action registered here; it
 * replaces the rules and then has to render, because the fields on the page don't follow the state
 * by themselves.
 */
import { DEFAULT_RULES, type GameRules } from '../../../shared/game';
import { registerActions } from '../../core/actions';
import { hub } from '../../core/hub';
import { change } from '../../core/persist';
import { currentIdentity } from '../../core/server';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { button, fact, field, header, html, type Markup, options, ruleSwitch } from '../../kit';
import { disclosure } from '../../kit/disclosure';
import { navigationCapacity } from '../setup/bank-capacity';
import { CARDS_PER_PLAYER, packOptions, playersInput } from '../setup/setup';
import { configurationControls } from './presets';
import './rules.css';

/**
 * In seconds, as the hint beside the select says. The 20 seconds for answering a Double Zobra are
 * fixed text in that hint and don't come from this list.
 */
const TURN_SECONDS = [30, 45, 60, 90, 120];
/**
 * Counts from 1, so `upTo(3)` gives 1, 2, 3. Zero is not among the choices, which means a penalty
 * can be made small here but not removed.
 */
const upTo = (most: number) => Array.from({ length: most }, (_, index) => index + 1);

/** Every rule of the next game. The fields save themselves, so nothing here is drawn anew while they are used. */
export const rules = (): Markup =>
  html`<div class="rules">${header(
    'Les règles de votre table',
    'Ces réglages s’appliquent à la prochaine partie. Une partie déjà commencée conserve ses règles.',
    button('Règles classiques', 'reset-rules', { icon: 'refresh' }),
  )}<div class="rows">${disclosure(
    'rules-deal',
    'Distribution et banque',
    'Joueurs, cartes et temps par tour',
    deal(),
  )}${disclosure(
    'rules-attacks',
    'Attaques et défenses',
    'Pénalités, ripostes et transmission',
    attacks(),
  )}${disclosure(
    'rules-chains',
    'As, 2 et enchaînements',
    'Double pose et règles du duel',
    chains(),
  )}${disclosure('rules-endings', 'Fin de manche', 'Zobra, élimination et banque vide', endings())}</div>
<div class="cluster">${button('Préparer la partie', 'setup', { class: 'primary', iconAfter: 'arrow' })}<span class="muted">Vos réglages sont enregistrés automatiquement.</span></div>
<div class="panel">${disclosure('rules-presets', 'Mes configurations de partie', undefined, configurationControls())}</div></div>${forRoom()}`;

/** The host of a room that waits may take them over for it. */
function forRoom(): Markup | undefined {
  const { room } = state.online;
  // The button needs all three: a room, no game in it yet, and this player as its host. A room
  // whose game has begun gets no button, in keeping with the promise in the header that a started
  // game keeps its rules.
  if (!room || room.game || room.hostId !== currentIdentity()) return undefined;
  return html`<div class="stack">${button('Appliquer ces règles à mon salon', 'apply-room-rules', { icon: 'check' })}</div>`;
}

/** A switch for each rule named, with what it does in the player's words. */
const switches = (...rows: readonly (readonly [rule: keyof GameRules, title: string, text: string])[]) =>
  rows.map(([rule, title, text]) => ruleSwitch(rule, title, text, state.rules[rule] !== false));

/**
 * `rule` can be any key of `GameRules`, including those that hold a boolean, so the value is
 * turned into a number before it is matched with `values`. The key also goes into `data-rule`,
 * which ties the select to its rule.
 */
const list = (label: string, rule: keyof GameRules, values: readonly number[], hint?: string) =>
  field(
    label,
    html`<select data-rule="${rule}">${options(values, Number(state.rules[rule]))}</select>`,
    hint,
  );

/**
 * These explanations are fixed sentences. They don't change with the switches next to them, so
 * they have to stay true whichever options are on, or name the condition under which they hold.
 */
const help = (text: string) => html`<p class="muted">${text}</p>`;

/**
 * Players, cards and packs carry `data-input` or come from the setup screen's own helpers, while
 * the turn time goes through `list` and `data-rule`. The switches below show as on unless their
 * rule is exactly false, so a rule that is absent from the state counts as on.
 */
const deal = () =>
  html`<div class="rule-fields">${field('Nombre de joueurs', playersInput())}${field(
    'Cartes par joueur',
    html`<select data-input="cards">${options(CARDS_PER_PLAYER, state.rules.cardsPerPlayer)}</select>`,
  )}${field('Paquets de cartes', html`<select data-input="decks">${packOptions()}</select>`)}${list(
    'Temps par tour',
    'turnSeconds',
    TURN_SECONDS,
    'Secondes après les animations. Réponse au Double Zobra : 20 secondes.',
  )}</div><div id="bank-capacity">${navigationCapacity()}</div><div>${switches(
    [
      'restrictedOpening',
      'Une ouverture sans carte spéciale',
      'Le 7, le valet, l’As et le joker ne commencent pas la manche. Si cette option est désactivée, l’ouverture sert seulement de référence : aucun effet ne se déclenche.',
    ],
    [
      'playDrawnCard',
      'Jouer après une pioche normale',
      'Si la carte piochée est autorisée, elle peut être posée immédiatement.',
    ],
  )}</div>`;

/**
 * The penalty of a 7 can be 1 to 8 cards and that of a joker 1 to 12. The texts say that the two
 * add up: with 2 for a 7 and 5 for a joker, a joker played in answer to a 7 makes a penalty of 7
 * cards. The three switches below concern ways to cancel or pass on such a penalty, not its size.
 */
const attacks = () =>
  html`${help(
    'Hors pénalité : le joker rouge se pose sur cœur ou carreau, le noir sur trèfle ou pique. En défense, les deux jokers peuvent se cumuler quelle que soit leur couleur.',
  )}<div class="rule-fields">${list('Pénalité du 7', 'sevenPenalty', upTo(8))}${list(
    'Pénalité du joker',
    'jokerPenalty',
    upTo(12),
  )}</div>${help(
    'Contre un 7 ou un joker, toute défense autorisée répond sans condition de famille ou de couleur. 7 et jokers ajoutent leur pénalité. À plus de deux joueurs, chacun répond avec une seule carte.',
  )}<div>${switches(
    [
      'jackBlocksJoker',
      'Le valet bloque une attaque',
      'Annule une pénalité de 7 ou de joker, puis choisit une famille.',
    ],
    [
      'kingTransfers',
      'Le roi transmet la pénalité',
      'La pénalité reçue passe au joueur suivant, sans augmenter.',
    ],
    [
      'queenTargets',
      'La reine choisit sa cible',
      'Transmet la même pénalité à une main encore active. Après sa réponse, le tour reprend après cette cible.',
    ],
  )}</div>`;

/**
 * Two different counts are at work in these texts. Ordinary doubles depend on how many players
 * began the round, aces on how many are still in play. A round begun by three and now down to two
 * hands therefore allows chains of aces but no ordinary doubles. Keep the two apart when
 * rewording, since both are called a duel.
 */
const chains = () =>
  html`<div>${switches([
    'twoWild',
    'Le 2 est passe-partout',
    'Seul hors attaque, il glisse sous la pile sans changer la référence. Avec un As de sa famille en duel, il accompagne l’As et reste visible comme un 2 ordinaire.',
  ])}</div>${help(
    'Poser deux cartes ordinaires à la fois est réservé aux manches commencées à deux joueurs. L’effet des As dépend du nombre de joueurs encore en jeu.',
  )}<div>${switches(
    [
      'doubleAtTwo',
      'Doubler les cartes en duel',
      'Manche commencée à deux : deux cartes de même valeur, sauf les Valets et les jokers. Les défenses Valet, Roi et Dame se posent seules. Une manche commencée à trois ou plus n’autorise pas les doubles ordinaires.',
    ],
    [
      'aceChainsAtTwo',
      'Enchaîner plusieurs As',
      'À deux mains actives : un As maximum par famille, soit quatre même avec plusieurs paquets. Fermez avec une carte non-As de la famille du dernier As, ou le joker de sa couleur. Sans accompagnement, piochez une carte et passez.',
    ],
  )}</div>${help(
    'Tant que vous êtes au moins trois en jeu, un As bloque le joueur suivant. Un As posé en réponse transmet le blocage et l’augmente ; sans As pour répondre, le tour est passé automatiquement. À deux, aucun As ne bloque. Un As sans accompagnement oblige à piocher et termine le tour, même si c’était la dernière carte. Un As reçu par une pioche normale peut être posé seul, même avec une carte d’accompagnement en main. Vous piochez alors une carte de plus, que vous gardez, et votre tour se termine.',
  )}${help(
    'À plus de deux joueurs, on pose une carte par tour. À deux, seuls les doubles de même valeur sont permis, avec les règles particulières des As.',
  )}`;

/**
 * One real switch, `finishSpecial`, stands among four facts that the player can read but not
 * change. The 20 seconds for the Double Zobra are written here and again in the hint of the turn
 * time in `deal`, so a new limit needs both texts changed.
 */
const endings = () =>
  html`${fact(
    'users',
    'Double Zobra en duel',
    'Vous avez posé votre dernière carte ? Si la dernière de votre adversaire convient, il peut la poser aussi : par exemple le 8 de cœur ou un autre trèfle sur le 8 de trèfle. Pimlo donne alors deux cartes à chacun et le duel continue dans la même manche. La réponse doit venir en 20 secondes. Les pénalités et les blocages sont effacés, le premier à avoir vidé sa main reprend, et le jeu libre laissé par un dernier Valet demeure. Sans réponse, le premier à terminer gagne le duel.',
  )}<div>${switches([
    'finishSpecial',
    'Terminer avec une carte spéciale',
    'Ce réglage concerne uniquement 7, Valet, As et joker ; finir par Roi, Dame ou 2 reste autorisé. À trois mains actives ou plus, un dernier 7/joker valide Zobra et l’attaque continue entre les autres. À deux mains, la riposte Double Zobra reste possible. Un dernier As impose sa pioche en duel ; le dernier Valet laisse le jeu libre.',
  ])}</div>${fact(
    'flag',
    'Élimination entre les manches',
    'Les joueurs qui ont vidé leur main reviennent à la manche suivante. Le dernier joueur avec des cartes est éliminé.',
  )}${fact(
    'refresh',
    'Banque vide',
    'La dernière carte visible reste en place. Les autres cartes jouées sont mélangées et forment la nouvelle banque ; les mains ne changent pas. Si toutes ces cartes ne suffisent pas à payer une pénalité, le joueur pioche ce qui reste et la suite de la pénalité est annulée.',
  )}${fact(
    'clock',
    'Un tour sans action',
    'Quand le temps est écoulé, le jeu agit pour vous : il pioche la pénalité en attente, garde la carte déjà piochée, ou pioche et passe. Après deux tours de suite sans action, un robot prend le relais. Le bouton « Reprendre » vous rend la main.',
  )}`;

/**
 * Replaces the whole set of rules, including cards per player and turn time. The number of players
 * lives in `state.setup` and the saved configurations in `state.rulePresets`, so both stay as they
 * are.
 */
function reset(): void {
  // A copy, because later changes to a single rule would otherwise write into `DEFAULT_RULES`
  // itself and the next reset would bring those back.
  change((shared) => (shared.rules = { ...DEFAULT_RULES }));
  // Needed after a reset: the selects and switches on the page still show the former values until
  // they are drawn again.
  hub.render();
  toast('Les règles classiques sont rétablies.');
}

// The key must match the action name given to the button in the header of `rules`.
registerActions({ 'reset-rules': reset });
