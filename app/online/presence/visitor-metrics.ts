/*
 * Sends one anonymous view to the traffic endpoint once the page is visible. Whether the page
 * counts at all is settled once, at load; if so, a visibility listener waits for the first moment
 * in view, removes itself and starts the report. The public site first asks the health route of
 * the endpoint's server whether views are wanted, while the game reports straight away.
 */
import { timeLimit } from '../../core/time-limit';
import { uuid } from '../../core/uuid';
import { wantsNoCounting } from './privacy-signals';

const GAME_PATHS = ['/', '/index.html', '/site', '/site/'];

const { documentElement: root } = document;
const isSite = root.dataset.trafficSurface === 'site';

const isCounted =
  !('KorvaneNative' in window) &&
  window.top === window &&
  !wantsNoCounting() &&
  (isSite || GAME_PATHS.includes(location.pathname));

const endpoint = new URL((isSite && root.dataset.trafficEndpoint) || '/v1/traffic/view', location.href);
const options = (): RequestInit => ({
  credentials: 'omit',
  cache: 'no-store',
  signal: timeLimit(12_000),
});

/** The public site may stand beside another game server, which may not count yet. */
async function isWanted(): Promise<boolean> {
  if (!isSite) return true;
  // The leading slash replaces the whole path, so the question goes to the root of the endpoint's
  // origin.
  const response = await fetch(new URL('/health', endpoint), options());
  const health = (await response.json()) as { trafficTimeline?: boolean };
  return response.ok && health.trafficTimeline === true;
}

async function count(): Promise<void> {
  if (!(await isWanted())) return;
  // A page under /site without the data attribute skips the health question but is still reported
  // as the site.
  const surface = isSite || location.pathname.startsWith('/site') ? 'site' : 'game';
  await fetch(endpoint, {
    ...options(),
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ surface, id: uuid() }),
    keepalive: true,
  });
}

/** One view for each page that somebody has really seen, and nothing about who that was. */
function countWhenSeen(): void {
  if (document.hidden) return;
  // Removed before the report starts, so a failed report is not repeated when the page is shown
  // again.
  document.removeEventListener('visibilitychange', countWhenSeen);
  count().catch(() => {});
}

if (isCounted) {
  document.addEventListener('visibilitychange', countWhenSeen);
  countWhenSeen();
}
