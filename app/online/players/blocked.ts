/*
 * Draws the blocked players from the shared cache as one disclosure, whose buttons send the
 * `block` action with `data-blocked="false"`; the player sheet sends the same action with `true`.
 */
import { html, type Markup, nothing } from '../../kit';
import { disclosure } from '../../kit/disclosure';
import { nameCard } from '../../people/name-card';
import { playerAction } from './markup';
import { current, hasSession } from './network';

/** Whom the player keeps away. */
export function blockedPlayersPanel(): Markup {
  const { blocked } = current();
  // An empty list gives no panel, so the count in the title is at least 1.
  if (!hasSession() || blocked.length === 0) return nothing;
  return disclosure(
    'blocked-players',
    `Joueurs bloqués · ${blocked.length}`,
    undefined,
    html`<ul class="rows">${blocked.map(
      (player) =>
        html`<li class="friend-row">${nameCard(player)}<b>${player.name}</b><button type="button" class="btn small" ${playerAction('block', player.id)} data-blocked="false" aria-label="Débloquer ${player.name}">Débloquer</button></li>`,
    )}</ul>`,
  );
}
