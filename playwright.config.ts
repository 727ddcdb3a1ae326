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
  // A fault fails twice. A test that fails once is named in the report, and shows at home, where nothing is repeated.
  retries: process.env.CI ? 1 : 0,
  reporter: [['list']],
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
