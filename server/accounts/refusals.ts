/*
 * Builds a new refusal at each call; the two texts about taken names and addresses stand apart
 * because the availability check sends them as plain messages.
 */
import { Refusal } from '../core/http';

export const NAME_TAKEN = 'Ce pseudonyme est déjà pris.';
export const EMAIL_TAKEN = 'Un compte utilise déjà cette adresse.';

export const nameTaken = () => new Refusal(409, NAME_TAKEN);
export const emailTaken = () => new Refusal(409, EMAIL_TAKEN);
export const wrongPassword = () => new Refusal(403, 'Le mot de passe actuel est incorrect.');
export const wrongCode = () => new Refusal(400, 'Ce code est incorrect ou n’est plus valable.');
