/*
 * Checks the order in which `codeOfReply` looks for a code: the reply's own, then the words of its
 * sentence, then the status.
 */
import { expect, it } from 'vitest';
import { codeOfReply } from './refusals';

// By its words the second row would be `room-full`, but its code wins. 502 has no entry in
// `CODE_OF_STATUS`, hence undefined.
it.each([
  [404, { error: 'Dit autrement.', code: 'room-missing' }, 'room-missing'],
  [409, { error: 'Ce salon est complet.', code: 'not-now' }, 'not-now'],
  [400, { error: 'Salon introuvable.' }, 'room-missing'],
  [403, { error: 'Ce salon n’accepte plus personne.' }, 'room-closed'],
  [403, { error: 'La modération du salon vous en refuse l’accès.' }, 'room-moderated'],
  [403, { error: 'Vous avez quitté ce tournoi. Attendez la fin de toutes les manches.' }, 'tournament-left'],
  [400, { error: 'Salon complet.' }, 'room-full'],
  [400, { error: 'Ce salon n’est plus disponible.' }, 'room-gone'],
  [429, { error: 'Doucement.' }, 'too-often'],
  [502, 'Bad gateway', undefined],
])('reads an answer with status %i and %j as %s', (status, reply, code) => {
  expect(codeOfReply(status, reply)).toBe(code);
});
