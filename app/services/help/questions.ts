/**
 * Holds the questions and answers of the help page and finds those that fit a search.
 * `matchingHelp` folds the query and each text in the same way, then keeps the questions of the
 * chosen category whose wording contains the query. The keys of the category table give the type
 * that both the questions and the filter use. Nothing here changes at run time: what the player
 * has typed or chosen comes in as arguments.
 */
export const HELP_CATEGORIES = {
  all: 'Tout',
  account: 'Compte et e-mail',
  game: 'Le jeu',
  universe: 'Mon univers',
  audio: 'Vocal',
  updates: 'Notifications',
};
/**
 * Includes `all`, which the filter treats as no restriction. A question whose `topic` were `all`
 * would therefore appear under that tab alone.
 */
export type HelpCategory = keyof typeof HELP_CATEGORIES;

interface Question {
  /**
   * Must be unique: the search page builds `faq-` names from it to remember which answers are
   * open, and finds its rows by it.
   */
  id: string;
  topic: HelpCategory;
  question: string;
  answer: string;
}

/**
 * Results keep this order. Answers are searched as well as questions, so rewording one changes
 * what a query finds: `code` reaches `password` only through its answer.
 */
export const HELP_FAQ: readonly Question[] = [
  {
    id: 'code',
    topic: 'account',
    question: 'Où saisir mon code à 6 chiffres ?',
    answer:
      'Connectez-vous au compte concerné, puis ouvrez sa sécurité et saisissez le code reçu. Seul le dernier code compte : il sert une fois, pendant 10 minutes. Vous pouvez en demander un autre après 60 secondes. Ouvrir un lien ne confirme pas l’adresse à votre place.',
  },
  {
    id: 'password',
    topic: 'account',
    question: 'J’ai oublié mon mot de passe',
    answer:
      'À la connexion, choisissez « Mot de passe oublié » et donnez votre adresse e-mail. Saisissez le code à 6 chiffres et le nouveau mot de passe, puis reconnectez-vous. Aucun message ? Vérifiez l’adresse et les indésirables. Si l’envoi est indisponible, Korvane vous le dit.',
  },
  {
    id: 'guest',
    topic: 'account',
    question: 'Puis-je commencer en invité ?',
    answer:
      'Oui ! Vos parties contre les robots et votre progression restent sur cet appareil. Créez un compte depuis votre profil quand vous voulez : il retrouve votre univers sur tous vos appareils et ouvre les fonctions connectées.',
  },
  {
    id: 'resume',
    topic: 'game',
    question: 'Comment reprendre ma partie ?',
    answer:
      'Une partie contre les robots est gardée sur cet appareil : reprenez-la depuis l’accueil. Pour une partie en ligne, reconnectez-vous au même compte : elle vous attend tant que son salon reste ouvert.',
  },
  {
    id: 'rules',
    topic: 'game',
    question: 'Où trouver les règles de ma table ?',
    answer:
      'Elles s’affichent pendant la préparation du salon ; l’hôte les choisit avant le départ. Pour apprendre les attaques, les défenses et le Double Zobra, suivez le didacticiel avec Pimlo : quelques minutes suffisent.',
  },
  {
    id: 'objects',
    topic: 'universe',
    question: 'Comment personnaliser mon salon ?',
    answer:
      'Examinez les objets en 3D dans la boutique, où vous retrouvez aussi « Mes objets ». « Mon univers », dans votre profil, réunit votre salon et ses réglages. Des objets sont offerts. Quand l’équipe limite un objet, cela vaut aussi s’il est déjà en place.',
  },
  {
    id: 'microphone',
    topic: 'audio',
    question: 'Mon adversaire ne m’entend plus',
    answer:
      'Dans le salon, testez le micro et l’écoute séparément, puis vérifiez l’autorisation du micro dans les réglages de l’appareil. Micro coupé, vous entendez toujours les autres. Si cela continue, donnez à l’équipe le modèle du téléphone et l’heure de la coupure.',
  },
  {
    id: 'notices',
    topic: 'updates',
    question: 'Pourquoi une annonce attend-elle ?',
    answer:
      'Les annonces et les mises à jour attendent que vous quittiez la partie. Leurs messages restent à lire dans les notifications. Les rappels du système demandent votre accord, et Android peut les retarder quand Korvane est en arrière-plan.',
  },
  {
    id: 'versions',
    topic: 'updates',
    question: 'Comment obtenir la dernière version ?',
    answer:
      'Ouvrez « Mises à jour » pour voir les versions disponibles. L’interface s’actualise dans l’application, une fois la partie finie. Quand il faut une nouvelle version de l’application Android, le téléphone peut vous demander de confirmer la fin de l’installation.',
  },
];

/** Accents and capitals make no difference to whoever searches. */
const folded = (text: string) =>
  text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase();

export function matchingHelp(query = '', category: HelpCategory = 'all'): readonly Question[] {
  // Trimmed after folding, so ` MOT DE PASSE ` becomes `mot de passe`. An empty term is contained
  // in every text, which makes an empty query list the whole category.
  const term = folded(query).trim();
  // The result holds the very objects of `HELP_FAQ`, not copies; `helpSearch` relies on that when
  // it looks a question up in it.
  return HELP_FAQ.filter(
    ({ topic, question, answer }) =>
      (category === 'all' || category === topic) && folded(`${question} ${answer}`).includes(term),
  );
}
