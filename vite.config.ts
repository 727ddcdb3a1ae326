import { defineConfig, type Plugin } from 'vite';
import { PAGE_VERSION } from './shared/version';

const pageVersion: Plugin = {
  name: 'korvane-page-version',
  transformIndexHtml: (page) => page.replaceAll('%PAGE_VERSION%', PAGE_VERSION),
};

export default defineConfig({
  plugins: [pageVersion],
  build: {
    target: 'es2022',
    // Inlined fonts and sounds would swell the first download.
    assetsInlineLimit: 0,
    assetsDir: 'bundle',
    reportCompressedSize: false,
    rollupOptions: { input: { app: 'index.html' } },
  },
});
