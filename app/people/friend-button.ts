import { currentIdentity } from '../core/server';
import { state } from '../core/state';
import { html, iconButton, type Markup, nothing } from '../kit';
import './friend-button.css';

type Face = [action: string, label: string, symbol: string, isDone?: boolean];

function faceFor(id: string): Face {
  const { friends = [], incoming = [], outgoing = [] } = state.online.friendsData ?? {};
  const isIn = (list: readonly { id: string }[]) => list.some((friend) => friend.id === id);
  if (isIn(friends)) return ['request', 'Déjà dans vos amis', 'check', true];
  if (isIn(incoming)) return ['accept', 'Accepter la demande d’amitié', 'check'];
  if (isIn(outgoing)) return ['request', 'Demande d’amitié envoyée', 'plus', true];
  return ['request', 'Ajouter ce joueur à mes amis', 'plus'];
}

/** How the local player stands to somebody at the table, and the next step towards a friendship. */
export function friendPlayerButton(id: string): Markup {
  if (state.page.mode !== 'online' || id === currentIdentity() || id.startsWith('bot-')) return nothing;
  const [action, label, symbol, isDone] = faceFor(id);
  return iconButton(
    label,
    symbol,
    html`data-friend-action="${action}" data-friend-id="${id}" title="${label}"${isDone && html` disabled`}`,
  );
}
