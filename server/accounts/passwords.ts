import { randomBytes, type ScryptOptions, scrypt, timingSafeEqual } from 'node:crypto';

const COST: ScryptOptions = { N: 2 ** 15, r: 8, p: 3, maxmem: 64 * 1024 * 1024 };
const LENGTH = 32;

const derive = (password: string, salt: Buffer) =>
  new Promise<Buffer>((resolve, reject) => {
    const done = (error: Error | null, key: Buffer) => (error ? reject(error) : resolve(key));
    scrypt(password.normalize('NFKC'), salt, LENGTH, COST, done);
  });

/** One at a time: the tables' event streams are compressed by the same few threads and must not wait. */
let turn: Promise<unknown> = Promise.resolve();
function deriveInTurn(password: string, salt: Buffer): Promise<Buffer> {
  const key = turn.then(() => derive(password, salt));
  turn = key.catch(() => {});
  return key;
}

export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16);
  return [salt, await deriveInTurn(password, salt)].map((part) => part.toString('base64')).join('.');
}

const NOBODY = [16, LENGTH].map((length) => randomBytes(length).toString('base64')).join('.');

/** Takes as long for an account that doesn't exist, so that the time doesn't tell which ones do. */
export async function isPassword(password: string, hash = NOBODY): Promise<boolean> {
  const [salt, key] = hash.split('.').map((part) => Buffer.from(part, 'base64'));
  if (!salt || !key) return false;
  return timingSafeEqual(await deriveInTurn(password, salt), key);
}
