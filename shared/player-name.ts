/** A public name as everybody may see it; what is left of one may be too short to be a name. */
export const cleanPlayerName = (name: string): string =>
  name
    .replace(/[<>\u0000-\u001f]/g, '')
    .trim()
    .slice(0, 24)
    .trimEnd();
