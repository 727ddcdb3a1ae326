/** The address in a text, if it is one. Browsers older than `URL.canParse` play, too. */
export function parseAddress(text: string, base?: string): URL | undefined {
  try {
    return new URL(text, base);
  } catch {
    return undefined;
  }
}
