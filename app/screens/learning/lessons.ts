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
    text: 'Videz votre main et annoncez Zobra ! Les autres continuent sans vous : le dernier qui tient encore des cartes est éliminé de la manche suivante. Au milieu, une carte est visible. Toutes les autres forment la banque.',
    cards: [smallCard('A', 'spades'), smallCard('7', 'hearts'), smallCard('J', 'diamonds')],
    question: 'Videz votre main pour vous qualifier pour la manche suivante.',
  },
  {
    title: 'Famille ou valeur',
    short: 'Poser',
    text: 'Suivez la famille de la carte visible, ou changez de famille avec la même valeur. Hors attaque, le joker rouge suit un cœur ou un carreau, le joker noir un pique ou un trèfle.',
    top: smallCard('6', 'hearts'),
    cards: [smallCard('9', 'hearts'), smallCard('3', 'spades')],
    answer: 0,
    question: 'Quelle carte continue la famille du 6 de cœur ?',
  },
  {
    title: 'Une pioche, un choix',
    short: 'Piocher',
    text: 'Vous pouvez piocher même avec une carte jouable en main. Si vos règles permettent de jouer après une pioche, seule la carte piochée peut être posée tout de suite ; la garder termine votre tour. Une pénalité piochée termine toujours le tour.',
    cards: [smallCard('6', 'hearts')],
    question: 'Après avoir payé une attaque, vous ne rejouez pas pendant ce tour.',
  },
  {
    title: 'Toutes les défenses répondent',
    short: '7 et jokers',
    text: 'Face à un 7 ou à un joker, un 7 ou un joker ajoute sa pénalité, sans condition de famille ni de couleur. Le Valet, le Roi et la Dame répondent aussi à toute attaque quand vos règles les activent. Chaque joker et chacune de ces défenses se posent seuls. Les montants classiques : +2 pour un 7, +4 pour un joker.',
    top: smallCard('7', 'hearts'),
    cards: [smallCard('JOKER'), smallCard('4', 'clubs')],
    answer: 0,
    question: 'Le 7 de cœur vous attaque. Quelle carte peut lui répondre ?',
  },
  {
    title: 'Annuler ou déplacer',
    short: 'Valet, Roi, Dame',
    text: 'Le Valet annule l’attaque, puis choisit une famille. Le Roi passe le même montant au joueur suivant. La Dame désigne une autre main active : après sa réponse, le jeu reprend après cette cible, sans revenir à un joueur sauté.',
    cards: [smallCard('J', 'clubs'), smallCard('K', 'hearts'), smallCard('Q', 'spades')],
    answer: 2,
    question: 'Quelle défense choisit la cible de la pénalité ?',
  },
  {
    title: 'Une attaque payée est terminée',
    short: 'Après paiement',
    text: 'Awa pose un joker noir. Basile pioche la pénalité : son tour est fini et l’attaque disparaît. Chloé peut poser un 7 noir, qui convient au joker noir, et lancer une nouvelle attaque de deux cartes. Hors attaque, un 7 rouge ne va pas sur ce joker. À deux joueurs, Awa rejoue après le paiement de Basile.',
    top: smallCard('JOKER'),
    cards: [smallCard('7', 'spades'), smallCard('7', 'hearts')],
    answer: 0,
    question: 'Basile a payé le joker noir. Quel 7 peut lancer une nouvelle attaque ?',
  },
  {
    title: 'La double pose se prépare',
    short: 'Deux cartes',
    text: 'Dans une manche commencée à deux, et si le réglage est activé, posez ensemble deux cartes de même valeur, sauf les Valets et les jokers. En défense, le Valet, le Roi et la Dame se posent seuls. Passer de trois mains à deux n’autorise pas les doubles.',
    cards: [smallCard('7', 'hearts'), smallCard('7', 'spades')],
    question:
      'Les règles particulières des As dépendent des mains actives, même dans une manche commencée à plusieurs.',
  },
  {
    title: 'Les As à plusieurs',
    short: 'Le blocage',
    text: 'À trois mains actives ou plus, posez un seul As : il bloque le joueur suivant. Un As en réponse transmet le blocage et ajoute un tour. Sans As pour répondre, le joueur visé est sauté automatiquement, et seuls ses propres tours réduisent le blocage.',
    cards: [smallCard('A', 'hearts'), smallCard('A', 'spades')],
    question: 'Après deux As de suite, le joueur finalement visé manque deux tours.',
  },
  {
    title: 'Les As à deux mains',
    short: 'La chaîne d’As',
    text: 'À deux mains actives, l’As ne bloque plus : il s’accompagne d’une carte de sa famille, même spéciale. Si les enchaînements sont activés, posez un As par famille au plus, donc quatre, quel que soit le nombre de paquets. Fermez avec une carte de la famille du dernier As, sauf un As, ou avec le joker de sa couleur.',
    cards: [smallCard('A', 'hearts'), smallCard('A', 'spades'), smallCard('6', 'spades')],
    question:
      'As de cœur, As de pique, 6 de pique : la chaîne est fermée. Un second As de cœur serait refusé.',
  },
  {
    title: 'Le 2 accompagne aussi l’As',
    short: 'Le 2',
    text: 'Posé seul, le 2 passe-partout se glisse sous la pile : la carte visible et la famille demandée restent la référence. Avec un As de sa famille, il devient un 2 ordinaire et visible. À deux mains actives, un As sans accompagnement oblige à piocher une carte et termine le tour, même s’il a vidé votre main.',
    cards: [smallCard('A', 'hearts'), smallCard('2', 'hearts')],
    question: 'Avec l’As de cœur, le 2 de cœur reste visible sur la pile.',
  },
  {
    title: 'Un As reçu à la pioche',
    short: 'L’As pioché',
    text: 'À deux mains actives, un As reçu par une pioche normale peut être posé seul, même avec une carte de sa famille en main. Rien ne peut l’accompagner cette fois. Vous piochez alors une autre carte et le tour passe, sans pouvoir la jouer.',
    cards: [smallCard('A', 'spades'), smallCard('6', 'spades')],
    question:
      'Il faut la règle « Jouer après une pioche normale ». Sans elle, une pioche termine déjà le tour.',
  },
  {
    title: 'Zobra, puis la riposte',
    short: 'Double Zobra',
    text: 'À trois mains actives ou plus, un dernier 7 ou joker vaut un Zobra : l’attaque continue entre les autres, sans jamais revenir à une main qualifiée. À deux, l’adversaire a 20 secondes pour poser sa dernière carte si elle convient, même sur un 7 ou un joker. Chacun reçoit alors deux cartes, pénalités et blocages s’effacent, et le premier finissant rejoue. Le jeu libre d’un dernier Valet reste acquis.',
    cards: [smallCard('7', 'hearts'), smallCard('J', 'clubs')],
    question: 'Le Double Zobra continue la même manche. Sans réponse, le premier finissant gagne.',
  },
  {
    title: 'Choisir ses fins de main',
    short: 'Les finitions',
    text: 'Le réglage « Terminer avec une carte spéciale » concerne seulement le 7, le Valet, l’As et le joker : finir avec un Roi, une Dame ou un 2 reste permis. Un dernier Valet laisse le jeu libre au joueur suivant. Après la manche, choisissez « Manche suivante » ou « Retour au salon ». Un robot permanent qui gagne est annoncé comme « Robot ».',
    cards: [smallCard('K', 'clubs'), smallCard('Q', 'hearts')],
    question: 'Un Roi ou une Dame peut finir la main, même quand les fins spéciales sont désactivées.',
  },
  {
    title: 'La banque et l’ouverture',
    short: 'La réserve',
    text: 'Quand la banque est vide, la carte visible reste et les autres cartes jouées sont mélangées ; les mains ne changent pas. Si toutes les cartes disponibles ne suffisent pas à payer une pénalité, vous piochez ce qui reste et la suite est annulée. Une carte spéciale admise à l’ouverture sert seulement de référence, sans effet.',
    cards: [smallCard('7', 'hearts'), smallCard('A', 'spades')],
    question: 'Si un 7 ouvre la manche, le premier joueur ne pioche pas deux cartes.',
  },
  {
    title: 'Votre tour, votre rythme',
    short: 'Le délai',
    text: 'Un tour dure 30, 45, 60, 90 ou 120 secondes, à partir de la fin des animations. Quand le temps est écoulé, le jeu paie l’attaque, garde la carte déjà piochée, ou pioche et passe. Après deux tours de suite sans action, un robot prend le relais pour un moment : touchez « Reprendre » pour retrouver votre main.',
    cards: [smallCard('9', 'hearts')],
    question: 'Vous êtes prêt. Une partie d’entraînement vous attend !',
  },
];
