import type { Card } from '../../../shared/game';
import { smallCard } from '../../kit';

export interface Lesson {
  title: string;
  /** Its name in the list of steps. */
  short: string;
  text: string;
  /** Lies on the pile; the other cards would follow it. */
  top?: Card;
  cards: readonly Card[];
  /** Which of the cards answers the question. A lesson without it has nothing to choose. */
  answer?: number;
  /** The question, or the sentence to keep. */
  question: string;
}

/** In teaching order; saves remember a lesson by its place. */
export const LESSONS: readonly Lesson[] = [
  {
    title: 'Bienvenue à la table',
    short: 'Le but',
    text: 'Videz votre main et annoncez Zobra ! Les autres continuent sans vous : le dernier à garder des cartes ne jouera pas la manche suivante. Au milieu, une carte est visible ; celles qui restent forment la banque.',
    cards: [smallCard('A', 'spades'), smallCard('7', 'hearts'), smallCard('J', 'diamonds')],
    question: 'Main vide, place gagnée pour la manche suivante !',
  },
  {
    title: 'Famille ou valeur',
    short: 'Poser',
    text: 'Suivez la famille de la carte visible, ou changez de famille avec une carte de même valeur. Hors attaque, le joker rouge suit un cœur ou un carreau, le joker noir un pique ou un trèfle.',
    top: smallCard('6', 'hearts'),
    cards: [smallCard('9', 'hearts'), smallCard('3', 'spades')],
    answer: 0,
    question: 'Quelle carte continue la famille du 6 de cœur ?',
  },
  {
    title: 'Une pioche, un choix',
    short: 'Piocher',
    text: 'Vous pouvez piocher même avec une carte jouable en main. Si vos règles permettent de jouer après une pioche, vous pouvez poser tout de suite la carte piochée, et elle seule. Si vous la gardez, ou après une pénalité, votre tour est fini.',
    cards: [smallCard('6', 'hearts')],
    question: 'Vous avez pioché une pénalité ? Votre tour s’arrête là.',
  },
  {
    title: 'Toutes les défenses répondent',
    short: '7 et jokers',
    text: 'Face à un 7 ou à un joker, répondez avec n’importe quel 7 ou joker : sa pénalité s’ajoute. Le Valet, le Roi et la Dame répondent aussi, si vos règles le prévoient. En défense, jokers et figures se posent un par un. Les montants classiques : +2 pour un 7, +4 pour un joker.',
    top: smallCard('7', 'hearts'),
    cards: [smallCard('JOKER'), smallCard('4', 'clubs')],
    answer: 0,
    question: 'Le 7 de cœur vous attaque. Quelle carte peut lui répondre ?',
  },
  {
    title: 'Annuler ou déplacer',
    short: 'Valet, Roi, Dame',
    text: 'Le Valet annule l’attaque et vous choisissez une famille. Le Roi passe la même pénalité au joueur suivant. La Dame l’envoie au joueur de votre choix ; le jeu repart ensuite après lui, sans revenir sur les joueurs sautés.',
    cards: [smallCard('J', 'clubs'), smallCard('K', 'hearts'), smallCard('Q', 'spades')],
    answer: 2,
    question: 'Quelle carte vous laisse choisir qui reçoit la pénalité ?',
  },
  {
    title: 'Une attaque payée est terminée',
    short: 'Après paiement',
    text: 'Awa pose un joker noir. Basile pioche la pénalité : son tour est fini et l’attaque disparaît. Chloé peut poser un 7 noir, qui convient au joker noir, et lancer une nouvelle attaque de deux cartes. Hors attaque, un 7 rouge ne va pas sur ce joker. À deux, ce serait de nouveau au tour d’Awa.',
    top: smallCard('JOKER'),
    cards: [smallCard('7', 'spades'), smallCard('7', 'hearts')],
    answer: 0,
    question: 'Basile a payé le joker noir. Quel 7 peut lancer une nouvelle attaque ?',
  },
  {
    title: 'La double pose se prépare',
    short: 'Deux cartes',
    text: 'La manche a commencé à deux et le réglage est activé ? Posez ensemble deux cartes de même valeur, sauf les Valets et les jokers. En défense, le Valet, le Roi et la Dame se posent seuls. Si vous étiez trois ou plus au départ, pas de doubles, même une fois à deux.',
    cards: [smallCard('7', 'hearts'), smallCard('7', 'spades')],
    question: 'Pour les As, c’est le nombre de joueurs encore en jeu (les « mains actives ») qui compte.',
  },
  {
    title: 'Les As à plusieurs',
    short: 'Le blocage',
    text: 'Tant que vous êtes au moins trois en jeu, posez un seul As : il bloque le joueur suivant. Un As en réponse transmet le blocage et ajoute un tour. Sans As pour répondre, le joueur visé passe son tour, et son blocage ne diminue qu’à ses propres tours.',
    cards: [smallCard('A', 'hearts'), smallCard('A', 'spades')],
    question: 'Deux As de suite ? Le dernier joueur visé passe deux tours.',
  },
  {
    title: 'Les As à deux mains',
    short: 'La chaîne d’As',
    text: 'Quand vous n’êtes plus que deux, l’As ne bloque personne : posez avec lui une carte de sa famille, même spéciale. Si les enchaînements sont activés, posez un As par famille au plus, donc quatre, quel que soit le nombre de paquets. Fermez avec une carte de la famille du dernier As, sauf un As, ou avec le joker de sa couleur.',
    cards: [smallCard('A', 'hearts'), smallCard('A', 'spades'), smallCard('6', 'spades')],
    question:
      'As de cœur, As de pique, 6 de pique : la chaîne est fermée. Un second As de cœur serait refusé.',
  },
  {
    title: 'Le 2 accompagne aussi l’As',
    short: 'Le 2',
    text: 'Posé seul, le 2 passe-partout se glisse sous la pile : on suit toujours la carte visible ou la famille demandée. Avec un As de sa famille, il devient un 2 ordinaire et visible. À deux, un As posé seul vous fait piocher une carte et termine votre tour, même si c’était votre dernière carte.',
    cards: [smallCard('A', 'hearts'), smallCard('2', 'hearts')],
    question: 'Avec l’As de cœur, le 2 de cœur reste visible sur la pile.',
  },
  {
    title: 'Un As reçu à la pioche',
    short: 'L’As pioché',
    text: 'Quand vous n’êtes plus que deux, un As reçu par une pioche normale peut être posé seul, même avec une carte de sa famille en main. Rien ne peut l’accompagner cette fois. Vous piochez alors une autre carte, que vous gardez, et votre tour se termine.',
    cards: [smallCard('A', 'spades'), smallCard('6', 'spades')],
    question:
      'Il faut la règle « Jouer après une pioche normale ». Sans elle, une pioche termine déjà le tour.',
  },
  {
    title: 'Zobra, puis la riposte',
    short: 'Double Zobra',
    text: 'Tant que vous êtes au moins trois en jeu, un dernier 7 ou joker vaut un Zobra : l’attaque continue entre les autres, sans jamais revenir sur vous. À deux, l’adversaire a 20 secondes pour poser sa dernière carte si elle convient, même sur un 7 ou un joker. Chacun reçoit alors deux cartes, pénalités et blocages s’effacent, et le premier à avoir fini rejoue. Le jeu libre d’un dernier Valet reste acquis.',
    cards: [smallCard('7', 'hearts'), smallCard('J', 'clubs')],
    question: 'Le Double Zobra continue la même manche. Sans réponse, le premier à avoir fini gagne.',
  },
  {
    title: 'Choisir ses fins de main',
    short: 'Les finitions',
    text: 'Le réglage « Terminer avec une carte spéciale » concerne seulement le 7, le Valet, l’As et le joker : finir avec un Roi, une Dame ou un 2 reste permis. Un dernier Valet laisse le jeu libre au joueur suivant. Après la manche, choisissez « Manche suivante » ou « Retour au salon ». Si un robot l’emporte, « Robot » précède son nom.',
    cards: [smallCard('K', 'clubs'), smallCard('Q', 'hearts')],
    question: 'Vous pouvez toujours finir avec un Roi ou une Dame.',
  },
  {
    title: 'La banque et l’ouverture',
    short: 'La réserve',
    text: 'Quand la banque est vide, la carte visible reste et les autres cartes jouées sont mélangées ; les mains ne changent pas. Si toutes les cartes disponibles ne suffisent pas à payer une pénalité, vous piochez ce qui reste et la suite est annulée. Si une carte spéciale ouvre la manche, elle n’a aucun effet : on suit juste sa famille ou sa valeur.',
    cards: [smallCard('7', 'hearts'), smallCard('A', 'spades')],
    question: 'Si un 7 ouvre la manche, le premier joueur ne pioche pas deux cartes.',
  },
  {
    title: 'Votre tour, votre rythme',
    short: 'Le délai',
    text: 'Un tour dure 30, 45, 60, 90 ou 120 secondes, à partir de la fin des animations. Temps écoulé ? Le jeu pioche la pénalité à votre place, garde la carte déjà piochée, ou pioche et passe. Après deux tours de suite sans action, un robot prend le relais : touchez « Reprendre » pour retrouver votre main.',
    cards: [smallCard('9', 'hearts')],
    question: 'À vous de jouer ! Une partie d’entraînement vous attend.',
  },
];
