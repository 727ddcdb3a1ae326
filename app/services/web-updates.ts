import { firstScreen } from '../core/ahead';

/** The page's second module, beside the application: it looks after new versions of the page in browsers. */
async function start(): Promise<void> {
  await firstScreen();
  void import('../online/presence/visitor-metrics');
  // The worker of a test version would take the place of everybody's.
  if (location.pathname.startsWith('/release-test/')) return;
  const { startWebUpdates } = await import('./updates/web-client');
  startWebUpdates();
}

if (!window.KorvaneNative && !window.KorvaneTestChannel && /^https?:$/.test(location.protocol))
  start().catch(() => {});
