/**
 * French sets a space before high punctuation and inside quotation marks; no line may begin with such a mark or
 * end with the opening one. Before a point the space is a narrow one.
 */
export const spaced = (text: string): string =>
  text
    .replace(/ (?=[;:!?])/g, '\u202f')
    .replace(/ (?=»)/g, '\u00a0')
    .replace(/« /g, '«\u00a0');
