import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['{shared,app,server,objects,studios,tools}/**/*.test.ts'],
    testTimeout: 20_000,
  },
});
