import type { RequestListener, Server } from 'node:http';
import { createServer as createVite, type Plugin } from 'vite';

/**
 * Opens the page anew when its scripts haven't come because the server was just starting anew: Vite does so only for a
 * page that it has already reached. A script that is there and wrong stays so.
 */
const REOPEN = `
      addEventListener('error', async function look(event, wasAway) {
        const isBack = await fetch('/health').catch(() => {});
        if (!isBack) setTimeout(look, 200, event, true);
        else if (wasAway) location.reload();
      }, true);
    `;

/** Serves the page from its sources and opens it anew when one of them changes. */
export async function developmentPages(
  server: Server,
  root: string,
  mark: (page: string) => string,
): Promise<RequestListener> {
  const page: Plugin = {
    name: 'korvane-development-page',
    transformIndexHtml: (html) => ({
      // Vite waits for a server that starts anew in a worker made of a blob.
      html: mark(html).replace("worker-src 'self'", '$& blob:'),
      // Before the page's own policy, which forbids it.
      tags: [{ tag: 'script', children: REOPEN, injectTo: 'head-prepend' }],
    }),
    // The server starts anew after these, and the page when it is back.
    hotUpdate: ({ file }) => (/^(shared|server)\//.test(file.slice(root.length + 1)) ? [] : undefined),
  };
  const vite = await createVite({ root, server: { middlewareMode: true, hmr: { server } }, plugins: [page] });
  return vite.middlewares;
}
