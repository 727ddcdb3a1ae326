import { toast } from '../core/toast';

/** What the browser itself refuses, it explains in English and to programmers. */
const isForPlayers = (error: Error) => !(error instanceof TypeError || error instanceof DOMException);

export const sentenceOf = (error: Error): string =>
  (isForPlayers(error) && error.message) || 'Cette action n’a pas pu être effectuée.';

export const tellFailure = (error: Error): void => toast(sentenceOf(error), 'error');
