/**
 * Refusals that the page recognises by a fragment of their sentence. Both sides take the texts from here,
 * so that rewording one cannot quietly break the other.
 */
export const REFUSALS = {
  roomFull: 'Ce salon est complet.',
  roomMissing: 'Ce salon est introuvable. Vérifiez le code.',
  roomClosed: 'Ce salon n’accepte plus de nouveaux joueurs.',
  roomModerated: 'Par décision de la modération, vous n’avez plus accès à ce salon.',
  tournamentLeft: 'Vous avez quitté ce tournoi. Attendez la fin de toutes les manches.',
  codeReplaced: 'Ce code n’est plus disponible. Demandez le nouveau à l’hôte du salon.',
  roomGone: 'Ce salon n’est plus disponible.',
  seatedElsewhere: 'Vous avez déjà une place dans un autre salon.',
} as const;

/** True when the refusal says that the room no longer exists for this player. */
export const isRoomGone = (message: string) => /introuvable|plus disponible/.test(message);
