import { downloaded } from '../core/downloaded';

/** Browsers make digests by themselves only over a secure connection, which a game among friends in one house has not. */
async function inScript(bytes: BufferSource): Promise<Uint8Array> {
  const { sha256 } = await downloaded(import('@noble/hashes/sha2.js'));
  return sha256(
    ArrayBuffer.isView(bytes)
      ? new Uint8Array(bytes.buffer, bytes.byteOffset, bytes.byteLength)
      : new Uint8Array(bytes),
  );
}

/** In lower-case hexadecimal. */
export async function sha256(bytes: BufferSource, { subtle }: Crypto = crypto): Promise<string> {
  const digest = subtle ? new Uint8Array(await subtle.digest('SHA-256', bytes)) : await inScript(bytes);
  return Array.from(digest, (byte) => byte.toString(16).padStart(2, '0')).join('');
}
