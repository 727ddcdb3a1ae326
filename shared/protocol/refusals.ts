import { asRecord, isText } from '../values';

/**
 * The refusals after which the page does something of its own, by their codes. The sentences are for people and may be
 * reworded at any time.
 */
export const REFUSALS = {
  /** No room has this code. */
  'room-missing': 'Ce salon est introuvable. Vérifiez le code.',
  /** The room has ended, or the player is no member of it. */
  'room-gone': 'Ce salon n’est plus disponible.',
  'room-full': 'Ce salon est complet.',
  'room-closed': 'Ce salon n’accepte plus de nouveaux joueurs.',
  /** Who has no place in the running game may enter once it is over. */
  'room-playing': 'Une partie est en cours. Ce salon accueille de nouveaux joueurs dès qu’elle est finie.',
  /** The host has excluded the player. */
  'room-moderated': 'Par décision de la modération, vous n’avez plus accès à ce salon.',
  /** The room goes on under a new code, which only its members know. */
  'code-replaced': 'Ce code n’est plus disponible. Demandez le nouveau à l’hôte du salon.',
  'tournament-left': 'Vous avez quitté ce tournoi. Attendez la fin de toutes les manches.',
  /** The player would leave a running game or company, and hasn't said yet that this is wanted. */
  'seated-elsewhere': 'Vous avez une place dans un autre salon. Quittez-le d’abord.',
} as const;

/** What the other refusals say to programs; it follows from the status of the answer. */
export const CODE_OF_STATUS = {
  400: 'invalid',
  401: 'not-recognised',
  403: 'not-allowed',
  404: 'not-found',
  409: 'not-now',
  413: 'too-large',
  429: 'too-often',
  500: 'server-error',
  503: 'unavailable',
} as const;

export type RefusalStatus = keyof typeof CODE_OF_STATUS;
export type NamedRefusal = keyof typeof REFUSALS;
export type RefusalCode =
  | NamedRefusal
  | (typeof CODE_OF_STATUS)[RefusalStatus]
  /** The rules of the game forbid the move. */
  | 'against-rules'
  /** Too many ask at this moment. Nothing has changed, and the page asks again by itself: see `CrowdedReply`. */
  | 'crowded'
  /** The people who run the server have taken this from the player for a while. */
  | 'sanctioned';

/** What every answer that refuses holds; some hold more. */
export interface RefusalReply {
  /** A French sentence for the player. */
  error: string;
  code: RefusalCode;
}

/** Everybody gets a turn here: whoever waits this long and asks again, with the same request, sees no error. */
export interface CrowdedReply extends RefusalReply {
  code: 'crowded';
  /** May be a fraction. */
  retryAfterSeconds: number;
}

/** What a server of another make says in its own words, without a code. */
const CODE_OF_WORDS: [RegExp, NamedRefusal][] = [
  [/quitté ce tournoi/, 'tournament-left'],
  [/modération.*accès/, 'room-moderated'],
  [/introuvable/, 'room-missing'],
  [/plus disponible/, 'room-gone'],
  [/n’accepte/, 'room-closed'],
  [/complet/, 'room-full'],
];

/** What an answer that refuses says to programs. Nobody else reads its sentence for that. */
export function codeOfReply(status: number, reply: unknown): RefusalCode | undefined {
  const { code, error } = asRecord(reply);
  if (isText(code)) return code as RefusalCode;
  const [, named] = CODE_OF_WORDS.find(([words]) => isText(error) && words.test(error)) ?? [];
  return named ?? CODE_OF_STATUS[status as RefusalStatus];
}
