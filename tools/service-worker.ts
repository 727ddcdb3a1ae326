import { join } from 'node:path';
import { build, type Plugin } from 'vite';

/**
 * Builds the service worker beside the page. It is one plain script: not every browser lets a worker of this kind
 * import others.
 */
export function serviceWorker(): Plugin {
  return {
    name: 'korvane-service-worker',
    apply: 'build',
    async generateBundle() {
      const result = await build({
        configFile: false,
        logLevel: 'warn',
        publicDir: false,
        build: {
          write: false,
          target: 'es2022',
          rolldownOptions: {
            input: join(import.meta.dirname, '../worker/sw.ts'),
            output: { format: 'iife', entryFileNames: 'sw.js' },
          },
        },
      });
      const [{ output }] = [result].flat() as { output: { fileName: string; code: string }[] }[];
      const { fileName, code } = output[0];
      this.emitFile({ type: 'asset', fileName, source: code });
    },
  };
}
