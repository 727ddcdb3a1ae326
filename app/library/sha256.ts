/** In lower-case hexadecimal. */
export async function sha256(bytes: BufferSource, service: Crypto = crypto): Promise<string> {
  const digest = new Uint8Array(await service.subtle.digest('SHA-256', bytes));
  return Array.from(digest, (byte) => byte.toString(16).padStart(2, '0')).join('');
}
