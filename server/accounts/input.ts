/*
 * Checks and tidies what people type into the account forms, with a message for most of what can
 * be wrong.
 */
import { z } from 'zod';
import { cleanPlayerName } from '../../shared/player-name';

/**
 * Spaces around the address are cut off before its length and form are checked.
 */
export const email = z
  .string()
  .trim()
  .max(254, 'Cette adresse est trop longue.')
  .pipe(z.email('Vérifiez l’adresse e-mail.'));
export const newPassword = z
  .string()
  .min(12, 'Choisissez un mot de passe d’au moins 12 caractères.')
  .max(128, 'Le mot de passe est limité à 128 caractères.');
export const password = z.string().max(128);
/**
 * Stays a string, as a code may begin with zeros: 42 is sent as 000042.
 */
export const code = z.string().regex(/^\d{6}$/, 'Saisissez les 6 chiffres du code reçu par e-mail.');
/**
 * The length is that of the cleaned name, not of what was typed.
 */
export const publicName = z
  .string()
  .transform(cleanPlayerName)
  .refine(({ length }) => length >= 2, 'Choisissez un pseudo d’au moins deux caractères.');

export const registration = z
  .object({
    name: publicName,
    email,
    password: newPassword,
    confirmation: z.string(),
    consent: z.literal(true, 'Consultez les conditions d’utilisation et la confidentialité.'),
  })
  .refine(
    (input) => input.confirmation === input.password,
    'Les deux mots de passe doivent être identiques.',
  );
