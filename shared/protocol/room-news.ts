import type { News, Room } from './room';

/**
 * Nearly all of a room's record never changes once it is there: salons, messages, the log of the game. A page that names
 * this in the address of its stream is told each of these parts once, and puts the record together itself.
 */
export const KEEPS_PARTS = 'keepsParts';

type Part = object | undefined;
/** The parts of a record, in the order in which both sides count them. */
export type Parts = Part[][];
type Four<List> = [List, List, List, List];

export const partsOf = ({ rules, conversation, decor, messages = [], game }: Room): Parts => [
  [rules, conversation, game?.rules],
  [decor?.selected, ...(decor?.proposals ?? [])],
  messages,
  game?.events ?? [],
];

/** What is left of the record without them. */
export const withoutParts = (room: Room): object => ({
  ...room,
  rules: undefined,
  conversation: undefined,
  decor: { locked: room.decor?.locked },
  messages: undefined,
  game: room.game && { ...room.game, rules: undefined, events: undefined },
});

/** The parts for a reader who holds some of them already. */
export const newsOf = (parts: Parts, held: Parts): News =>
  parts.map((list, index) => newsOfList(list, held[index] ?? []));

function newsOfList(list: Part[], held: Part[]): News[number] {
  const news: News[number] = [];
  let run: [number, number] | undefined;
  for (const part of list) {
    const place = run && held[run[1]] === part ? run[1] : held.indexOf(part);
    if (place === run?.[1]) run[1]++;
    else {
      run = place < 0 ? undefined : [place, place + 1];
      news.push(run ?? part);
    }
  }
  return news;
}

/** Puts the records of one stream together. */
export function recordReader(): (told: { room: Room; news?: News }) => Room {
  let held: Parts = [];
  return ({ room, news }) => {
    if (!news) return room;
    held = news.map((list, index) =>
      list.flatMap((part) => (Array.isArray(part) ? held[index]!.slice(...part) : [part])),
    );
    const [[rules, conversation, rulesOfGame], [selected, ...proposals], messages, events] = held as Four<
      Part[]
    >;
    const decor = { ...room.decor, selected, proposals };
    const game = room.game && { ...room.game, rules: rulesOfGame, events };
    return { ...room, rules, conversation, decor, messages, game } as Room;
  };
}
