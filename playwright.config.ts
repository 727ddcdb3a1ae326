import { defineConfig } from '@playwright/test';
import { findChromium } from './tools/chromium';

export default defineConfig({
  testDir: 'tests',
  testMatch: '*.spec.ts',
  globalSetup: './tests/build-pages.ts',
  outputDir: '.cache/test-results',
  fullyParallel: true,
  workers: process.env.CI ? 4 : 3,
  // Whoever waits for a condition waits no longer than it takes; only a slow machine needs all of this.
  timeout: 120_000,
  expect: { timeout: 20_000 },
  // At home nothing is repeated. Elsewhere one doubtful test doesn't stop the rest, but the last lines name it.
  retries: process.env.CI ? 1 : 0,
  reporter: [['list'], ['./tests/second-tries.ts']],
  use: {
    actionTimeout: 30_000,
    locale: 'fr-FR',
    viewport: { width: 390, height: 844 },
    launchOptions: {
      executablePath: findChromium(),
      args: ['--disable-quic', '--disable-background-networking'],
    },
  },
});
