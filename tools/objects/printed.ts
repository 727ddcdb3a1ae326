/** The recipes are written with the keyboard's apostrophe; players read the printed one. */
export const printed = (text: string): string => text.replaceAll("'", '’');

export const twoDigits = (number: number): string => String(number).padStart(2, '0');
