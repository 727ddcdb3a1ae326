import { randomBytes } from 'node:crypto';
import { z } from 'zod';
import type { RightsList } from '../../shared/cosmetic-access';
import { placementSlots } from '../../shared/decor-placement';
import { effectiveTools, objectDefinitions } from '../../shared/object-library';
import { salonModelIds } from '../../shared/object-library-ids';
import type { LibraryItem } from '../../shared/object-registry';
import type { SalonProposal } from '../../shared/protocol/room';
import { normalizeSalon, type Salon } from '../../shared/salon';
import { Refusal } from '../core/http';
import { type Call, command, waitingCommand } from './command';
import { participantOf, type RoomRecord } from './record';
import { renewAgreement } from './waiting';

/** Everything that a salon may hold; what has to be bought is taken out by its owner's rights. */
const LIBRARY = {
  items: objectDefinitions().map(
    (definition): LibraryItem => ({
      ...definition,
      published: true,
      publicationStatus: 'published',
      availability: 'free',
      tools: effectiveTools(definition),
    }),
  ),
};

/**
 * A sound salon that its owner may use, out of whatever a player sent; the default one out of nothing. It is for others to
 * look at: how the owner has set the objects that don't stand in it, their own device remembers.
 */
export function salonFrom(input: unknown, rights: RightsList): Salon {
  const salon = normalizeSalon(input, rights, LIBRARY);
  const shown = new Set([...salonModelIds(salon), ...Object.values(placementSlots(salon))]);
  const ofShown = <Settings>(all: Record<string, Settings> = {}) =>
    Object.fromEntries(Object.entries(all).filter(([id]) => shown.has(id)));
  return {
    ...salon,
    modelSettings: ofShown(salon.modelSettings),
    tableTuning: ofShown(salon.tableTuning),
    tableEffects: ofShown(salon.tableEffects),
  };
}

/** What a room keeps of a member's salon, in bytes. */
export const sizeOfSalon = (proposed?: SalonProposal): number =>
  proposed ? JSON.stringify(proposed).length : 0;

export function proposal(owner: { id: string; name: string }, salon: Salon): SalonProposal {
  return { ownerId: owner.id, ownerName: owner.name, revision: randomBytes(6).toString('hex'), salon };
}

function checkOpen(room: RoomRecord): void {
  if (room.game) throw new Refusal(409, 'Le décor ne change plus avant la fin du tournoi.');
}

function propose({ room, id, rights }: Call, input: unknown): void {
  checkOpen(room);
  const made = proposal(participantOf(room, id)!, salonFrom(input, rights()));
  const known = room.proposals.some(({ ownerId }) => ownerId === id);
  room.proposals = known
    ? room.proposals.map((other) => (other.ownerId === id ? made : other))
    : [...room.proposals, made];
  // What the host refreshes needs no second choice by the host, unless another member's salon was chosen.
  const { ownerId } = room.selectedSalon;
  const isForeign = ownerId !== id && room.proposals.some((other) => other.ownerId === ownerId);
  if (id === room.hostId && !isForeign) select(room, made);
}

function select(room: RoomRecord, chosen: SalonProposal): void {
  if (chosen.revision === room.selectedSalon.revision) return;
  room.selectedSalon = chosen;
  renewAgreement(room);
}

/** A withdrawn salon is no longer used; while a game runs, the table keeps the one it began with. */
export function dropProposal(room: RoomRecord, id: string): void {
  room.proposals = room.proposals.filter(({ ownerId }) => ownerId !== id);
  if (room.game || room.selectedSalon.ownerId !== id) return;
  const next = room.proposals.find(({ ownerId }) => ownerId === room.hostId) ?? room.proposals[0];
  if (next) select(room, next);
}

/** The one salon that all players of a table share. */
export const SALON_COMMANDS = {
  proposeSalon: command({ salon: z.record(z.string(), z.unknown()) }, (call, { salon }) =>
    propose(call, salon),
  ),
  withdrawSalon: command({}, ({ room, id }) => {
    checkOpen(room);
    if (room.hostId === id)
      throw new Refusal(403, 'Le salon de l’hôte ne peut pas être retiré des propositions.');
    dropProposal(room, id);
  }),
  chooseSalon: waitingCommand({ ownerId: z.string(), revision: z.string() }, ({ room }, choice) => {
    const chosen = room.proposals.find(
      ({ ownerId, revision }) => ownerId === choice.ownerId && revision === choice.revision,
    );
    if (!chosen) throw new Refusal(409, 'Cette proposition a changé. Revenez à la table pour l’actualiser.');
    select(room, chosen);
  }),
};
