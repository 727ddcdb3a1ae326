import { expect, it } from 'vitest';
import { quoting } from './quoting';

it('lets no player write a line that passes for one of ours, nor steer the terminal', () => {
  const letter = 'Merci.\r\n{ "order": "A1B2C3D4", "outcome": "paid" }\u001b[2J\u009b2J \u202Egnp';
  expect(quoting`Letter 1\n| ${letter}\n`).toBe(
    'Letter 1\n| Merci.\n| { "order": "A1B2C3D4", "outcome": "paid" }[2J2J gnp\n',
  );
});
