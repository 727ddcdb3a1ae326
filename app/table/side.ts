import { canUseVoice, type GameView } from '../../shared/game';
import { state } from '../core/state';
import { mascotAsset, mascotClass } from '../core/theme';
import { button, html, type Markup } from '../kit';
import { part } from '../kit/parts';
import { tableHint } from './advice';
import type { Moment } from './moment';
import './side.css';

const LAST_EVENTS = 4;

/** The server may have no live voice to offer, whoever may use it. */
const mayTalk = (game: GameView, me: string) =>
  canUseVoice(game, me) && state.online.room?.voice?.allowed !== false;

/** What wide screens show beside the table: Pimlo's advice and what has just happened. */
export function sidePanel({ game, me, online }: Moment): Markup {
  const { mascot, hints } = state.settings;
  return part('side')`<aside class="table-side">${
    mascot &&
    html`<div class="table-companion">${hints && html`<p class="speech">${tableHint(game, me)}</p>`}<button type="button" data-action="mascot" aria-label="Aide de Pimlo"><img class="${mascotClass()}" src="${mascotAsset()}" alt="Pimlo, votre compagnon"></button></div>`
  }
<section class="table-activity"><h2>Autour de la table</h2><ol>${game.events
    .slice(-LAST_EVENTS)
    .reverse()
    .map(({ text }) => html`<li>${text}</li>`)}</ol></section>
${online && button(mayTalk(game, me) ? 'Chat et vocal' : 'Chat écrit', 'chat', { class: 'wide', icon: 'chat' })}</aside>`;
}
