/**
 * French sets a space before high punctuation and inside quotation marks; no line may begin with such a mark or
 * end with the opening one. Before a point the space is a narrow one. No line ends with a point between two facts
 * either, and no word that is written with a hyphen, like these two, is broken there.
 */
export const spaced = (text: string): string =>
  text
    .replace(/ (?=[;:!?])/g, '\u202f')
    .replace(/ (?=»)/g, '\u00a0')
    .replace(/« /g, '«\u00a0')
    .replace(/ · /g, ' ·\u00a0')
    .replace(/\b(?:e-(?=mail)|Monte-(?=Carlo))/gi, '$&\u2060')
    .replace(/(\p{L})'(?=\p{L})/gu, '$1’');

/** A number as French writes it: 1,25. */
export const decimal = (value: number): string => String(value).replace('.', ',');
