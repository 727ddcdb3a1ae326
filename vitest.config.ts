import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['{shared,app,server,objects,studios,tools}/**/*.test.ts'],
    testTimeout: 60_000,
  },
});
