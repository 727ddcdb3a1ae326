/*
 * Shows how long the current turn still lasts. `turnClockHTML` puts a hidden, empty badge on the
 * page; `syncTurnClock` looks it up anew on each run, and fills or hides it from the shared state.
 * An event and an interval both lead there, so the count is worked out from the deadline each time
 * and skipped runs lose nothing.
 */
import { html, type Markup } from '../../shared/markup';
import { on } from '../core/events';
import { state } from '../core/state';
import { clockOffset } from '../core/table-clock';
import { type TurnClock, turnClockState } from '../core/turn-clock-state';
import { icon } from '../kit/icon';

const REFRESH = 250;
const URGENT = 10;

export const turnClockHTML = (): Markup =>
  html`<span class="turn-clock" data-turn-clock role="timer" aria-live="off" hidden>${icon('clock')}<span data-turn-clock-value></span></span>`;

/** Brings the badge of the table up to date. */
export function syncTurnClock(): void {
  const clock = turnClockState();
  const offset = clock ? clockOffset(clock) : 0;
  const badge = document.querySelector<HTMLElement>('[data-turn-clock]');
  if (!badge) return;
  if (!clock?.turnDeadline || state.page.route !== 'game') {
    badge.hidden = true;
    return;
  }
  // From here on the time is that of the clock which set the deadline.
  const now = Date.now() - offset;
  const start = clock.turnStartedAt ?? 0;
  // Rounded up, so zero appears only at the deadline. Before the start the full turn is shown: 1
  // 065 000 less 1 000 000 gives 65, also at 998 000.
  const seconds = Math.max(0, Math.ceil((clock.turnDeadline - Math.max(now, start)) / 1000));
  const value = badge.querySelector('[data-turn-clock-value]')!;
  const time = `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
  if (value.textContent !== time) value.textContent = time;
  const label = `${turnName(clock)} : ${seconds} secondes restantes`;
  if (badge.title !== label) {
    badge.title = label;
    badge.setAttribute('aria-label', label);
  }
  // A turn that has not begun is not urgent, however short it is.
  badge.classList.toggle('turn-clock-urgent', seconds <= URGENT && now >= start);
  badge.hidden = false;
}

function turnName({ turnWindow, turnPlayerId }: TurnClock): string {
  if (turnWindow === 'doubleZobra') return 'Réponse au Zobra';
  const game = state.page.mode === 'online' ? state.online.room?.game : state.offline;
  return `Tour de ${game?.players.find(({ id }) => id === turnPlayerId)?.name ?? 'Joueur'}`;
}

/** Called once, at the start of the page: from then on the badge counts by itself. */
export function startTurnClockBadge(): void {
  on('korvane-turn-clock', syncTurnClock);
  setInterval(() => {
    if (!document.hidden && !state.page.appSuspended) syncTurnClock();
  }, REFRESH);
}
