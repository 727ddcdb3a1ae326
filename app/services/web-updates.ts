/**
 * The page's second module, beside the application. It looks after new versions of the page in browsers; until
 * the update client stands here, the page has none of its own and every visit gets the newest.
 */
if (!window.KorvaneNative && !window.KorvaneTestChannel && /^https?:$/.test(location.protocol)) {
  void import('../online/presence/visitor-metrics');
}

export {};
