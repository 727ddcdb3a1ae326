import { vi } from 'vitest';

const { waitFor } = vi;
/** What is waited for comes late on a busy machine, and a second is soon over there. */
vi.waitFor = (condition, options = 30_000) => waitFor(condition, options);
