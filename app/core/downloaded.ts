/** Code that comes late may not come at all, and what the browser says of that is not for players. */
export async function downloaded<Part>(part: Promise<Part>): Promise<Part> {
  try {
    return await part;
  } catch {
    throw new Error('Cet écran n’a pas pu s’ouvrir. Vérifiez la connexion, puis réessayez.');
  }
}
