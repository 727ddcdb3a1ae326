import { OutdatedError } from './downloaded';
import { hub } from './hub';
import { toast } from './toast';

/** What the browser itself refuses, it explains in English and to programmers. */
const isForPlayers = (error: Error) => !(error instanceof TypeError || error instanceof DOMException);

export const sentenceOf = (error: Error, otherwise = 'Cette action n’a pas pu être effectuée.'): string =>
  (isForPlayers(error) && error.message) || otherwise;

export const tellFailure = (error: Error, otherwise?: string): void =>
  error instanceof OutdatedError ? hub.offerReopening() : toast(sentenceOf(error, otherwise), 'error');
