import { html, type Markup, nothing } from '../../kit';

/** Binds a control to what can be done about other players; `playerId` names the one it is about. */
export const playerAction = (name: string, playerId?: string): Markup =>
  html`data-player-action="${name}"${playerId !== undefined && html` data-player-id="${playerId}"`}`;

export const errorLine = (message?: string): Markup =>
  message ? html`<p class="notice error" role="alert">${message}</p>` : nothing;
