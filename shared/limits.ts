// What the page offers and the server checks: one number for both.

export const MOST_PLACES = 20;
export const MOST_DECKS = 8;

/** In characters. */
export const LONGEST_NAME = 24;
export const LONGEST_MESSAGE = 500;

/** How long the last opponent may think about an answer to a Zobra. */
export const ANSWER_SECONDS = 20;
/** A robot takes the seat of whoever misses this many turns one after the other. */
export const MISSED_TURNS = 2;
