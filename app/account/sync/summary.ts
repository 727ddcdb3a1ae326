/*
 * Chooses the sentence on the account's sync by precedence: an expired session, then a missing
 * record, then a conflict reason, and last the record's status.
 */
import { accountSession } from '../../core/account-session';
import type { CloudRecord } from '../../core/state';
import { ownCloud } from './account-state';

const SUMMARIES: Record<CloudRecord['status'], string> = {
  choose: 'Choisissez les données à utiliser sur cet appareil.',
  conflict: 'Des choix ont aussi été modifiés sur un autre appareil.',
  offline: 'Changements conservés ici, en attente de connexion.',
  expired: 'Reconnectez-vous pour reprendre la synchronisation.',
  synced: 'Profil, univers et préférences synchronisés.',
  ready: 'Sauvegarde du compte en cours.',
};

/** One line on how this device stands to the account's copy. */
export function cloudSummary(): string {
  // Checked first, because the record may still carry a status from before the session expired.
  if (accountSession()?.expired)
    return 'Votre session a expiré. Reconnectez-vous ; vos changements restent sur cet appareil.';
  const cloud = ownCloud();
  if (!cloud) return 'Connexion à votre sauvegarde…';
  // Outranks the status: a record marked "choose" that has a reason gets this sentence.
  if (cloud.conflictReason)
    return 'La sauvegarde du compte est plus ancienne que celle de cet appareil. Choisissez laquelle conserver.';
  return SUMMARIES[cloud.status];
}
