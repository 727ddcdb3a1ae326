import { firstScreen } from '../core/ahead';

/** The page's second module, beside the application: it looks after new versions of the page in browsers. */
const isPublic = !location.pathname.startsWith('/release-test/');

if (!window.KorvaneNative && !window.KorvaneTestChannel && /^https?:$/.test(location.protocol)) {
  await firstScreen();
  void import('../online/presence/visitor-metrics');
  // The worker of a test version would take the place of everybody's.
  if (isPublic) void import('./updates/web-client').then(({ startWebUpdates }) => startWebUpdates());
}
