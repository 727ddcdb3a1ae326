/** Signs that turn the reading direction, and with it every text around them. */
const DIRECTION_MARKS = /[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/g;
const CONTROLS = /[\u0000-\u0008\u000b-\u001f\u007f-\u009f]/g;
/** U+2800 is a letter of Braille without a dot. */
const VISIBLE = /[^\p{C}\p{Z}\p{M}\p{Default_Ignorable_Code_Point}\u2800]/u;

/** What somebody wrote for others to read; empty when there is nothing to see in it. */
export function cleanText(text: string): string {
  const plain = text.replace(DIRECTION_MARKS, '').replace(CONTROLS, '').trim();
  return VISIBLE.test(plain) ? plain : '';
}

/** The same in one line, as names have to be. A length may cut a sign in two; the half is left out. */
export const cleanLine = (text: string, length?: number): string =>
  cleanText(
    cleanText(text.replace(/[\t\n\u2028\u2029]+/g, ' '))
      .slice(0, length)
      .replace(/[\ud800-\udbff]$/, ''),
  );
