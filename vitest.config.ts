import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['{shared,app,server,objects,studios,tools,worker}/**/*.test.ts'],
    testTimeout: 60_000,
  },
});
