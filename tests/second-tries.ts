import type { FullConfig, Reporter, Suite } from '@playwright/test/reporter';

/** A test that fails once has found something, even if it passes when repeated: the last lines of the run say so. */
export default class SecondTries implements Reporter {
  private all?: Suite;

  onBegin(_: FullConfig, all: Suite): void {
    this.all = all;
  }

  onEnd(): void {
    const doubtful = this.all?.allTests().filter((test) => test.outcome() === 'flaky') ?? [];
    if (!doubtful.length) return;
    const names = doubtful.map(({ location, title }) => `  ${location.file}:${location.line} ${title}`);
    console.log(`\nFailed at first and passed when repeated, so something is wrong:\n${names.join('\n')}`);
  }
}
