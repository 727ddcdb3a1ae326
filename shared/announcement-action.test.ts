/*
 * Runs pairs of label and target through the validator and compares the target that comes out.
 */
import { expect, it } from 'vitest';
import { validAnnouncementAction } from './announcement-action';

it('accepts a screen of the application or a plain https address, under a readable label', () => {
  // A row without a third value expects a refusal. A label of 60 signs passes, one of 61 doesn't;
  // the bare host gains its slash from `URL`.
  const cases: [label: unknown, target: unknown, result?: string][] = [
    ['Voir', 'shop', 'shop'],
    ['x'.repeat(60), 'https://example.org', 'https://example.org/'],
    ['x'.repeat(61), 'shop'],
    ['   ', 'shop'],
    ['Voir', '/shop'],
    ['Voir', 'http://example.org/'],
    ['Voir', 'https://me@example.org/'],
    ['Voir', 'javascript:alert(1)'],
    ['Voir', 'game'],
    [undefined, 'shop'],
  ];
  for (const [label, target, result] of cases) {
    expect(validAnnouncementAction({ label, target })?.target, `${label} ${target}`).toBe(result);
  }
  expect(validAnnouncementAction(null)).toBeUndefined();
});
