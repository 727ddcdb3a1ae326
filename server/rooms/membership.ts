import { normalizeConversation } from '../../shared/conversation';
import { isSpectator } from '../../shared/game';
import type { SalonProposal } from '../../shared/protocol/room';
import type { Relations } from '../community/relations';
import { Refusal } from '../core/http';
import { isKeptApart } from './kept-apart';
import { clearDesertedTable, replacePlayer, withdraw } from './play';
import {
  humansOf,
  isAway,
  isFull,
  isQualified,
  isRunning,
  type Participant,
  participantOf,
  type RoomRecord,
  seatOf,
  updateParticipant,
  without,
} from './record';
import { namedRefusal } from './refusals';
import { dropProposal } from './salons';

export type Person = Pick<Participant, 'id' | 'name' | 'avatar' | 'avatarRevision' | 'awaited'>;

/** Why this player may not enter now, or nothing. Every way into a room asks here. */
export function entryRefusal(
  room: RoomRecord,
  id: string,
  relations: Pick<Relations, 'isBlocked'>,
): Refusal | undefined {
  if (room.excludedIds.includes(id)) return namedRefusal('room-moderated');
  const seat = isRunning(room.game) ? seatOf(room.game, id) : undefined;
  if (seat?.withdrawn) return namedRefusal('tournament-left');
  // Whoever has blocked somebody isn't disturbed at the table, and whoever comes doesn't learn why.
  if (!seat && isKeptApart(relations, room, id)) return namedRefusal('room-closed');
  const isExpected = room.entryRequests.some(({ userId, state }) => userId === id && state === 'accepted');
  if (!room.admission.open && !isExpected) return namedRefusal('room-closed');
  // The end of a game gives nobody a place at a full table.
  if (isFull(room, id)) return namedRefusal('room-full');
  if (isRunning(room.game) && !seat) return namedRefusal('room-playing');
  return undefined;
}

/** Entering is repeatable: for a member it changes nothing. */
export function enter(
  room: RoomRecord,
  person: Person,
  now: number,
  relations: Pick<Relations, 'isBlocked'>,
): void {
  if (participantOf(room, person.id)) return;
  const refusal = entryRefusal(room, person.id, relations);
  if (refusal) throw refusal;
  room.participants = [...room.participants, person];
  room.away = { ...room.away, [person.id]: now };
  dropEntryRequest(room, person.id);
}

export function dropEntryRequest(room: RoomRecord, userId: string): void {
  if (!room.entryRequests.some((request) => request.userId === userId)) return;
  room.entryRequests = room.entryRequests.filter((request) => request.userId !== userId);
}

/** What a room is called that its host has given no name. */
export const namedAfter = ({ name }: Pick<Person, 'name'>) => `Salon de ${name}`;

/** The member's name or portrait has changed; the room, a proposed salon and a seat at the running table show it too. */
export function introduceAnew(room: RoomRecord, person: Person): void {
  const { id, name, avatar } = person;
  const former = participantOf(room, id);
  if (former && id === room.hostId && room.name === namedAfter(former)) room.name = namedAfter(person);
  updateParticipant(room, id, person);
  const renamed = (proposal: SalonProposal) =>
    proposal.ownerId === id ? { ...proposal, ownerName: name } : proposal;
  room.proposals = room.proposals.map(renamed);
  room.selectedSalon = renamed(room.selectedSalon);
  if (!seatOf(room.game, id)) return;
  const players = room.game!.players.map((seat) => (seat.id === id ? { ...seat, name, avatar } : seat));
  room.game = { ...room.game!, players };
}

/** Somebody who only watches may come back to the tournament; whoever still plays gives it up. */
export function leave(room: RoomRecord, id: string): void {
  if (isQualified(room.game, id)) {
    if (isSpectator(room.game, id)) replacePlayer(room, id);
    else withdraw(room, id);
  }
  remove(room, id);
}

/** Whoever is thrown out knows the code, and could come back by it as somebody else. */
export function renewCode(room: RoomRecord): void {
  room.inviteCode = '';
}

export function exclude(room: RoomRecord, id: string): void {
  const person = participantOf(room, id);
  if (!person) throw new Refusal(409, 'Ce joueur a déjà quitté le salon.');
  if (id === room.hostId) throw new Refusal(403, 'L’hôte ne peut pas s’exclure de son salon.');
  if (!person.bot) {
    withdraw(room, id);
    room.excludedIds = [...room.excludedIds, id];
    renewCode(room);
  }
  remove(room, id);
}

function remove(room: RoomRecord, id: string): void {
  room.participants = room.participants.filter((person) => person.id !== id);
  room.away = without(room.away, id);
  room.readyIds = room.readyIds.filter((readyId) => readyId !== id);
  const memberIds = room.participants.map((person) => person.id);
  room.conversation = normalizeConversation(room.conversation, memberIds);
  if (room.hostId === id) chooseHost(room);
  clearDesertedTable(room);
  dropProposal(room, id);
}

/** The room goes to whoever came first after the host and is there. */
export function chooseHost(room: RoomRecord): void {
  const others = humansOf(room).filter(({ id }) => id !== room.hostId);
  const next = others.find(({ id }) => !isAway(room, id)) ?? others[0];
  if (next) room.hostId = next.id;
}
