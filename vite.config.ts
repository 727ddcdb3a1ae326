import { defineConfig } from 'vite';

export default defineConfig({
  build: {
    target: 'es2022',
    // Inlined fonts and sounds would swell the first download.
    assetsInlineLimit: 0,
    assetsDir: 'bundle',
    reportCompressedSize: false,
    rollupOptions: { input: { app: 'index.html' } },
  },
});
