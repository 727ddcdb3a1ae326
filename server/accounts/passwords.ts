import { randomBytes, timingSafeEqual } from 'node:crypto';
import type { Asker } from './fair-turns';
import { digestInTurn } from './password-threads';

const COST = { N: 2 ** 15, r: 8, p: 3, maxmem: 64 * 1024 * 1024 };
const LENGTH = 32;

const derive = (password: string, salt: Buffer, asker: Asker) =>
  digestInTurn(asker, { password: password.normalize('NFKC'), salt, length: LENGTH, cost: COST });

/** Each asker waits for its own questions, not for those of the others. */
export async function hashPassword(password: string, asker: Asker): Promise<string> {
  const salt = randomBytes(16);
  return [salt, await derive(password, salt, asker)].map((part) => part.toString('base64')).join('.');
}

const NOBODY = [16, LENGTH].map((length) => randomBytes(length).toString('base64')).join('.');

/** Takes as long for an account that doesn't exist, so that the time doesn't tell which ones do. */
export async function isPassword(password: string, hash: string = NOBODY, asker: Asker): Promise<boolean> {
  const [salt, key] = hash.split('.').map((part) => Buffer.from(part, 'base64'));
  return timingSafeEqual(await derive(password, salt!, asker), key!);
}
