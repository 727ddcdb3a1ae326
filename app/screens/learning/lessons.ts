import type { Card } from '../../../shared/game';
import { smallCard } from '../../kit';

export interface Lesson {
  title: string;
  /** Its name in the list of steps. */
  short: string;
  /** What Pimlo says: one idea, 25 words at most, together with what he asks. */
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
    text: 'Videz votre main et criez Zobra ! Le dernier à garder des cartes ne jouera pas la manche suivante.',
    cards: [smallCard('A', 'spades'), smallCard('7', 'hearts'), smallCard('J', 'diamonds')],
    question: 'Main vide, place gagnée pour la manche suivante !',
  },
  {
    title: 'Famille ou valeur',
    short: 'Poser',
    text: 'Posez une carte de même famille ou de même valeur. Un joker suit la couleur.',
    top: smallCard('6', 'hearts'),
    cards: [smallCard('9', 'hearts'), smallCard('3', 'spades')],
    answer: 0,
    question: 'Quelle carte continue la famille du 6 de cœur ?',
  },
  {
    title: 'Une pioche, un choix',
    short: 'Piocher',
    text: 'Vous pouvez toujours piocher une carte. Elle convient ? Posez-la tout de suite. Sinon, gardez-la : votre tour est fini.',
    cards: [smallCard('6', 'hearts')],
    question: 'Vous avez pioché une pénalité ? Votre tour s’arrête là.',
  },
  {
    title: 'Toutes les défenses répondent',
    short: '7 et jokers',
    text: 'Un 7 fait piocher deux cartes, un joker quatre. Les deux se répondent, et tout passe au suivant.',
    top: smallCard('7', 'hearts'),
    cards: [smallCard('JOKER'), smallCard('4', 'clubs')],
    answer: 0,
    question: 'Quelle carte répond à ce 7 ?',
  },
  {
    title: 'Annuler ou déplacer',
    short: 'Valet, Roi, Dame',
    text: 'Le Valet annule la pénalité, le Roi la passe au suivant, la Dame à qui vous voulez.',
    cards: [smallCard('J', 'clubs'), smallCard('K', 'hearts'), smallCard('Q', 'spades')],
    answer: 2,
    question: 'Laquelle vous laisse choisir le joueur ?',
  },
  {
    title: 'Une attaque payée est terminée',
    short: 'Après paiement',
    text: 'Basile a pioché la pénalité du joker noir : l’attaque est finie. Chloé suit la couleur.',
    top: smallCard('JOKER'),
    cards: [smallCard('7', 'spades'), smallCard('7', 'hearts')],
    answer: 0,
    question: 'Quel 7 peut-elle poser ?',
  },
  {
    title: 'La double pose se prépare',
    short: 'Deux cartes',
    text: 'Une manche commencée à deux ? Vous pouvez poser ensemble deux cartes de même valeur, sauf les Valets et les jokers.',
    cards: [smallCard('7', 'hearts'), smallCard('7', 'spades')],
    question: 'Pour les As, c’est le nombre de joueurs encore en jeu (les « mains actives ») qui compte.',
  },
  {
    title: 'Les As à plusieurs',
    short: 'Le blocage',
    text: 'À trois ou plus, un As fait passer son tour au joueur suivant, sauf s’il répond avec un As.',
    cards: [smallCard('A', 'hearts'), smallCard('A', 'spades')],
    question: 'Deux As de suite ? Le dernier joueur visé passe deux tours.',
  },
  {
    title: 'Les As à deux mains',
    short: 'La chaîne d’As',
    text: 'À deux, l’As ne bloque personne : posez avec lui une carte de sa famille. Plusieurs As s’enchaînent aussi, un par famille.',
    cards: [smallCard('A', 'hearts'), smallCard('A', 'spades'), smallCard('6', 'spades')],
    question:
      'As de cœur, As de pique, 6 de pique : la chaîne est fermée. Un second As de cœur serait refusé.',
  },
  {
    title: 'Le 2 accompagne aussi l’As',
    short: 'Le 2',
    text: 'Le 2 peut être un passe-partout : posé seul, il se glisse sous la pile, et la carte visible ne change pas.',
    cards: [smallCard('A', 'hearts'), smallCard('2', 'hearts')],
    question: 'Avec l’As de cœur, le 2 de cœur reste visible sur la pile.',
  },
  {
    title: 'Un As reçu à la pioche',
    short: 'L’As pioché',
    text: 'À deux, un As pioché peut se poser seul. Vous piochez alors une autre carte, et votre tour est fini.',
    cards: [smallCard('A', 'spades'), smallCard('6', 'spades')],
    question:
      'Il faut la règle « Jouer après une pioche normale ». Sans elle, une pioche termine déjà le tour.',
  },
  {
    title: 'Zobra, puis la riposte',
    short: 'Double Zobra',
    text: 'À deux, votre adversaire a 20 secondes pour poser aussi sa dernière carte. Double Zobra ! Chacun reprend deux cartes.',
    cards: [smallCard('7', 'hearts'), smallCard('J', 'clubs')],
    question: 'Le Double Zobra continue la même manche. Sans réponse, le premier à avoir fini gagne.',
  },
  {
    title: 'Choisir ses fins de main',
    short: 'Les finitions',
    text: 'Finir avec un 7, un Valet, un As ou un joker ? Le réglage « Terminer avec une carte spéciale » en décide.',
    cards: [smallCard('K', 'clubs'), smallCard('Q', 'hearts')],
    question: 'Vous pouvez toujours finir avec un Roi ou une Dame.',
  },
  {
    title: 'La banque et l’ouverture',
    short: 'La réserve',
    text: 'La banque est vide ? Les cartes déjà jouées sont mélangées et la remplissent. Votre main ne change pas.',
    cards: [smallCard('7', 'hearts'), smallCard('A', 'spades')],
    question: 'Si un 7 ouvre la manche, le premier joueur ne pioche pas deux cartes.',
  },
  {
    title: 'Votre tour, votre rythme',
    short: 'Le délai',
    text: 'Temps écoulé ? Le jeu pioche à votre place. Après deux tours, un robot prend le relais : touchez « Reprendre » pour retrouver votre main.',
    cards: [smallCard('9', 'hearts')],
    question: 'À vous de jouer ! Une partie d’entraînement vous attend.',
  },
];
