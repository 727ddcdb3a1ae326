import { randomBytes } from 'node:crypto';
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { logError } from '../core/log';

const LENGTH = 32;

/**
 * What the digests of codes are made with: whoever has only the database could try out all the million codes. It lies
 * beside the database and comes into no backup. After a restore there is a new one, and codes that were under way have
 * to be asked for again.
 */
export function codeKey(data: string): Buffer {
  if (data === ':memory:') return randomBytes(LENGTH);
  const file = join(data, 'codes.key');
  try {
    const key = readFileSync(file);
    if (key.length === LENGTH) return key;
  } catch {
    // A new server has none yet.
  }
  const key = randomBytes(LENGTH);
  try {
    writeFileSync(file, key, { mode: 0o600 });
  } catch (error) {
    logError('The key for codes could not be kept: those under way end with this server', error);
  }
  return key;
}
