import { defineConfig } from 'vite';
import { compressedFiles } from './tools/compressed-files.ts';
import { replacesFormerBuild } from './tools/former-build.ts';
import { OLDEST_BROWSERS } from './tools/oldest-browsers.ts';
import { serviceWorker } from './tools/service-worker.ts';

export default defineConfig({
  plugins: [serviceWorker(), compressedFiles(), replacesFormerBuild()],
  worker: { format: 'es' },
  // Bundled for development, the encoder would not find its own file any more.
  optimizeDeps: { exclude: ['@jsquash/webp', 'three'] },
  build: {
    target: OLDEST_BROWSERS,
    // Inlined fonts and sounds would swell the first download.
    assetsInlineLimit: 0,
    assetsDir: 'bundle',
    reportCompressedSize: false,
    // In kB. Only the pages that show 3D load its engine, which comes in one piece.
    chunkSizeWarningLimit: 700,
    // Browsers without it fetch the same files a moment later.
    modulePreload: { polyfill: false },
    rolldownOptions: {
      input: {
        app: 'index.html',
        'migration-status': 'migration-status.html',
        'model-review': 'model-review.html',
        interactive: 'studios/interactive.html',
        signature: 'studios/signature.html',
        cards: 'studios/cards.html',
        'original-prototype': 'studios/cards/original-prototype.html',
        'object-preview': 'studios/object-preview.html',
      },
      // How long the build takes says more about the machine than about the page.
      checks: { pluginTimings: false },
    },
  },
});
