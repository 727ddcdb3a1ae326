/**
 * How much one player, and how much one network, may ask of the server. All limits stand here, each with what honest
 * people come to at most: none of them should ever meet one. They only keep somebody who means harm, or a page that
 * has gone wrong, from holding up the others.
 */

const SECOND = 1000;
const MINUTE = 60 * SECOND;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;
const MEGABYTE = 1024 * 1024;

export interface Limit {
  /** So often in a row. */
  most: number;
  /** In this time all that was used comes back, little by little. */
  per: number;
}

export interface NetworkLimit extends Limit {
  /** Of a known player in the same time, before anything counts for the network. */
  each?: number;
}

/** What one player does, on all devices together. */
export const PLAYER = {
  /** A page at a full table that connects its voice to nineteen others sends some 250 requests in ten seconds. */
  requests: { most: 1000, per: 10 * SECOND },
  /** Fast fingers tap six times a second, while robots are added or rules stepped through. */
  roomMessages: { most: 100, per: 10 * SECOND },
  /** A lively conversation has a line every two seconds. */
  chatMessages: { most: 12, per: 10 * SECOND },
  reactions: { most: 12, per: 10 * SECOND },
  /** Nineteen others to connect to, each with a dozen signals. */
  voiceSignals: { most: 600, per: 10 * SECOND },
  /** To each of them an offer or answer of some kilobytes, a little for each way, and all of it once more. */
  voiceSignalBytes: { most: MEGABYTE / 2, per: 10 * SECOND },
  /** Sound comes as fast as one speaks: two megabytes a minute, and the message of the minute before. */
  recordedBytes: { most: 5 * MEGABYTE, per: MINUTE },
  /** After a tournament one may want to keep all the others: some dozens. */
  friendRequests: { most: 200, per: HOUR },
  blocks: { most: 200, per: HOUR },
  /** A host who calls nineteen friends, and then calls those again who have not come. */
  invitations: { most: 100, per: 10 * MINUTE },
  /** A page registers its device when it starts and when the player changes something about notices. */
  noticeDevices: { most: 60, per: 10 * MINUTE },
  /** A page asks every half minute and after each change, on a few devices. */
  syncs: { most: 120, per: MINUTE },
  /** A guest's page sends the salon when something in it has changed. To look it through takes some milliseconds. */
  salons: { most: 30, per: MINUTE },
  /** One asks for a copy of the account or the profile once a year, and for another one when it gets lost. */
  exports: { most: 10, per: 10 * MINUTE },
  /** For players and for rooms: while somebody types, one begins every third of a second. */
  searches: { most: 60, per: 10 * SECOND },
  /** Prices looked at, orders and questions how they stand: an undecided evening in the shop. */
  payments: { most: 120, per: 10 * MINUTE },
  /** Of the application store. A new phone brings back what was bought, some thirty products, and perhaps again. */
  receipts: { most: 100, per: 10 * MINUTE },
  /** Somebody has to read them all. */
  reports: { most: 60, per: DAY },
  letters: { most: 60, per: DAY },
  /** A code read out badly takes three or four tries. */
  wrongCodes: { most: 10, per: MINUTE },
  /** When many wrong codes come from everywhere. */
  wrongCodesInHardTimes: { most: 3, per: DAY },
} satisfies Record<string, Limit>;

/** What comes from one network. Thousands of phones may play behind one address of their carrier. */
export const NETWORK = {
  /** On a good evening 3,000 open the game for the first time within minutes. */
  newGuests: { most: 3000, per: 10 * MINUTE },
  /** On the same evening half of them sign in, on devices where their accounts have never been used. */
  passwords: { most: 1500, per: 5 * MINUTE },
  /** A few classes, or one in ten of the carrier's. Each has a mail sent, to any address. */
  registrations: { most: 300, per: 30 * MINUTE, each: 2 },
  /** The form asks while it is filled in: three questions for each of those who register. */
  availability: { most: 1500, per: 10 * MINUTE, each: 100 },
  /**
   * All that newcomers leave on the disk. Each of those 3,000 has some kilobytes, one in six a room, and one in five a photo
   * of up to 0.1 MB, which an account keeps twice.
   */
  keptBytes: { most: 250 * MEGABYTE, per: DAY, each: 2 * MEGABYTE },
  /** One in ten newcomers of the evening finds no way in, or meets somebody unpleasant. Somebody has to read them all. */
  letters: { most: 300, per: DAY, each: 10 },
  reports: { most: 300, per: DAY, each: 20 },
  /** One in ten of them has forgotten the password. Each has a mail sent. */
  forgottenPasswords: { most: 150, per: 30 * MINUTE },
  /** Codes that strangers to an account bring; they are easily mistyped. */
  codes: { most: 300, per: 10 * MINUTE },
  /** What those whom nobody knows yet ask of one player: friends at home who all begin on the same evening. */
  questionsToPlayer: { most: 20, per: HOUR },
  /** From here on its players have few wrong room codes left. */
  wrongCodes: { most: 60, per: 10 * MINUTE },
} satisfies Record<string, NetworkLimit>;

/** What the whole world does. */
export const EVERYBODY = {
  wrongCodes: { most: 600, per: 10 * MINUTE },
  /** Those who try passwords of one account at devices on which it has never been used. */
  strangersAtAccount: { most: 100, per: HOUR },
} satisfies Record<string, Limit>;

/** How much of the one thread that does everything goes to whom, in milliseconds: see `createTurns`. */
export const THREAD = {
  /** A network that has used more lately always waits for its turn. A move takes one or two, a large salon eight. */
  network: 50,
  /** After this time half of that counts no more. */
  networkHalfForgotten: SECOND,
  /** To read a request and to write its answer takes so much, beside what is done for it. */
  request: 0.3,
  /** What takes longer than this counts no more for the one for whom it is done. */
  longest: 5,
  /** The same for a single player. */
  halfForgotten: 5 * SECOND,
  /** Those in a network whom nobody knows yet may use as much as so many guests, and so may each of the others. */
  newcomers: 10,
  regular: 10,
  /** So long those who wait are served before the server looks who else has come, for as long at most. */
  stretch: 5,
  /** Requests of one network that wait for their turn, each with twenty kilobytes; a large one counts as several. */
  waiting: 10_000,
  /** Of so many it is known what they have used; the oldest are forgotten. */
  players: 50_000,
} as const;

/**
 * Wrong codes of mails in a day, after which one alone counts no more. On a good evening some hundred people mistype one.
 * Each is a chance in a million that somebody gets into an account.
 */
export const WRONG_CODES = { ofAddress: 5, ofAll: 500 } as const;

/** Whoever tries again and again waits longer each time: see `growingPauses`. */
export const PAUSES = {
  /** A forgotten password comes back to one within a few tries. */
  guesses: { free: 9, first: MINUTE / 2, longest: HOUR },
  /** A mail takes its time, or lies among the unwanted ones: one asks for another code, and for a third. */
  codes: { free: 5, least: MINUTE, first: 2 * MINUTE, longest: 2 * HOUR },
  /** Codes for one address that strangers have asked for. */
  codesForStrangers: { free: 15, first: MINUTE, longest: HOUR },
  /** Codes that one player has sent to addresses of any choice: a wrong one is put right, and then changed. */
  codesOfPlayer: { free: 10, first: 5 * MINUTE, longest: DAY / 2 },
};

/**
 * The most that a request brings to certain addresses. To all others it says a few words: `SIZES.request`. Whoever sends
 * more than that is a player, or names here who else may.
 */
export const REQUESTS: readonly (readonly [addresses: RegExp, bytes: number, sender?: 'anybody'])[] = [
  /** Recorded messages take 1.5 MB, like an account's choices with a photo. */
  [/^\/v1\/(sync|rooms\/[^/]+\/chat\/voice)$/, 2 * MEGABYTE],
  [/^\/v1\/profile$/, MEGABYTE],
  /** A salon with settings for every model takes 50 kB, a letter to the team and what connects two voices as much. */
  [
    /^\/v1\/(salon|rooms|rooms\/[^/]+\/(message|voice\/signal)|public-rooms|support|support\/reply)$/,
    100_000,
  ],
  /** Whoever takes payments tells all about them. */
  [/^\/v1\/commerce\/payments$/, 256_000, 'anybody'],
];

/** Sizes, and how much there may be of something. */
export const SIZES = {
  /** In bytes. Names, choices and receipts; see `REQUESTS` for the others. */
  request: 16_000,
  /** What a request asks for. A search for rooms or players takes some hundred signs. */
  address: 2000,
  /** What waits in memory for one network: fifty photos that arrive, or what five thousand pages miss in a silent minute. */
  underWay: 100 * MEGABYTE,
  /** Values in one request. The salons that a player has kept come to some thousands. */
  values: 50_000,
  /** All that an account keeps for its devices: a photo takes 0.9 MB, a salon some kilobytes. */
  savedChoices: 2 * MEGABYTE,
  /** On which one player is signed in; the one that has been unused for longest gives way. */
  devices: 50,
  /** Of each kind, for one session. A page needs one, and several when answers get lost. */
  tokens: 10,
  /** Pages that one player has open in a room; the oldest gives way. */
  pages: 10,
  /** Of one network, in all rooms: each page takes 0.2 MB of the server's memory. */
  networkPages: 5000,
  /** From here on further pages hear everything uncompressed, which takes a fifth of that memory. */
  packedPages: 10_000,
  /** Sixty messages of the longest kind don't fit; the oldest of whoever holds most go. */
  recordingsOfRoom: 16 * MEGABYTE,
  recordingsOfAll: 1024 * MEGABYTE,
  /** What reports show of players and rooms, 0.1 MB each with a photo: a few thousand of them. */
  evidence: 256 * MEGABYTE,
  /** Kept for those who ask again, of one session. A room's record takes ten kilobytes, and some come each second. */
  answers: 100,
  answerBytes: MEGABYTE / 2,
  allAnswerBytes: 64 * MEGABYTE,
  /** Friend requests that wait for one player's answer, and notices of each kind; after a tournament nineteen come. */
  friendRequests: 30,
  /** Friends, requests or blocks that one list shows. */
  people: 1000,
} as const;
