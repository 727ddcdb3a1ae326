/** French sets a space before high punctuation; a line must not begin with the mark that follows it. */
export const typeset = (text: string): string => text.replace(/ (?=[;:!?»])/g, '\u00a0');
