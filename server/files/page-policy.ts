import { KORVANE_SITES } from '../../shared/official-origins';

/** The public site asks this page, in a frame, whether the player has moved to the new server. */
const FRAMED_BY_SITE = '/migration-status.html';

/** Its models come packed, and what unpacks them is compiled in the page. */
const COMPILES = '/model-review.html';

/** The policy that the application's page brings along, for whoever reads it without a server. */
export const policyIn = (page: string): string =>
  /http-equiv="Content-Security-Policy"\s+content="([^"]+)"/.exec(page)?.[1] ?? "default-src 'self'";

/**
 * What a page may load, and who may show it in a frame: the game itself, whose 3D scenes stand in frames, and nobody
 * who could lay something else over it. `policy` is that of the application's page; a stricter one in a page holds too.
 */
export function pageHeaders(address: string, policy: string): Record<string, string> {
  const isForSite = address === FRAMED_BY_SITE;
  const ancestors = ["'self'", ...(isForSite ? KORVANE_SITES : [])].join(' ');
  const own = address === COMPILES ? policy.replace('script-src', "$& 'wasm-unsafe-eval'") : policy;
  return {
    'Content-Security-Policy': `${own}; frame-ancestors ${ancestors}`,
    // Older browsers know this one, which can name no other site.
    ...(!isForSite && { 'X-Frame-Options': 'SAMEORIGIN' }),
  };
}
