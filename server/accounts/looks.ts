import unhomoglyph from 'unhomoglyph';

/** Signs that show nothing of their own; U+2800 is a letter of Braille without a dot. */
const UNSEEN = /[\p{M}\p{C}\p{Default_Ignorable_Code_Point}\u2800]/gu;

const plain = (text: string) => text.normalize('NFKD').replace(UNSEEN, '');
const lookOf = (text: string) => plain(unhomoglyph(text)).toLowerCase();

/**
 * What a name looks like, whatever its letters are: once as it is written, where a capital I passes for an l, and once
 * without regard to capitals. Two names that share one of the two can be taken for each other.
 */
export function looksOf(name: string): string[] {
  const text = plain(name).replace(/\s+/g, ' ').trim();
  return [lookOf(text), lookOf(text.toLowerCase())];
}
