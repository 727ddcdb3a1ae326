import { state } from '../../core/state';
import { button, html, icon, type Markup } from '../../kit';
import './salon-gate.css';

/** Stands in for the room or the table while the page looks for it again. */
export function sessionRecovery(): Markup {
  const { activeSession } = state;
  const { recoveryError } = state.online;
  const isLobby = activeSession?.lobby;
  return html`<section class="salon-gate" role="status">${
    recoveryError ? icon('offline') : html`<span class="spinner"></span>`
  }<h1>${isLobby ? 'Retrouvons votre salon' : 'Retrouvons votre table'}</h1><p class="muted">${
    recoveryError || 'Reconnexion en cours…'
  }</p>${button('Réessayer la connexion', 'retry-active', { class: 'primary', icon: 'refresh' })}${
    !isLobby && button('Retourner au salon', 'leave-unreachable')
  }</section>`;
}
