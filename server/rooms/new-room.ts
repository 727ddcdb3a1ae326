/*
 * Describes what may be asked of a new room and builds its first record from that. The parsed
 * input, with its defaults filled in, goes to `newRoom`, which adds the host as the only
 * participant and leaves the code to be given elsewhere. The host starts out marked away, as
 * whoever enters a room does.
 */
import { randomBytes } from 'node:crypto';
import { z } from 'zod';
import { DEFAULT_CONVERSATION } from '../../shared/conversation';
import type { RightsList } from '../../shared/cosmetic-access';
import { normalizeRules } from '../../shared/game';
import { namedAfter, type Person } from './membership';
import type { RoomRecord, RoomWithoutCode } from './record';
import { proposal, salonFrom } from './salons';
import { capacity, deckCount, difficulty, pace, roomName, rules } from './waiting';

export const newRoomInput = z.object({
  admissionMode: z.enum(['private', 'request', 'public']).default('private'),
  name: roomName.optional(),
  capacity: capacity.default(4),
  deckCount: deckCount.default(1),
  rules: rules.default(() => normalizeRules()),
  pace: pace.default('relaxed'),
  difficulty: difficulty.default('normal'),
  salon: z.record(z.string(), z.unknown()).optional(),
});

/**
 * Nine bytes make exactly 12 characters, without padding.
 */
export const newListingId = () => randomBytes(9).toString('base64url');

export type NewRoom = z.output<typeof newRoomInput> & {
  discovery?: RoomRecord['discovery'];
  isSilent?: boolean;
};

/**
 * Handed out without copying, so a record's `discovery` must be replaced, not changed in place.
 */
const OPEN_TO_ALL: RoomRecord['discovery'] = { kind: 'public', language: 'any' };

export function newRoom(host: Person, input: NewRoom, now: number, rights: RightsList = []): RoomWithoutCode {
  // What remains in `settings` is spread into the record first, so the keys written after it win,
  // `discovery` among them.
  const { admissionMode, name, salon, isSilent, ...settings } = input;
  // A given `discovery` comes first; otherwise `public` is listed for all, while `private` and
  // `request` get null.
  const discovery = input.discovery ?? (admissionMode === 'public' ? OPEN_TO_ALL : null);
  const selectedSalon = proposal(host, salonFrom(salon, rights));
  return {
    ...settings,
    name: name?.slice(0, 40) || namedAfter(host),
    hostId: host.id,
    participants: [host],
    excludedIds: [],
    listingId: newListingId(),
    admission: { mode: admissionMode, open: true },
    entryRequests: [],
    discovery,
    revision: 1,
    readyIds: [],
    selectedSalon,
    proposals: [selectedSalon],
    // Strangers may have agreed on a room without voices; its host can still open it to them.
    conversation: { ...DEFAULT_CONVERSATION, live: !isSilent, mutedIds: [] },
    messages: [],
    voices: [],
    tournamentId: null,
    game: null,
    turn: null,
    missedTurns: {},
    standInIds: [],
    away: { [host.id]: now },
    stoppedAt: now,
    usedAt: now,
  };
}
