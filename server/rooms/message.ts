import { type ZodRawShape, z } from 'zod';
import type { RightsList } from '../../shared/cosmetic-access';
import { parse, Refusal } from '../core/http';
import type { RoomRecord } from './record';

/** A message that a member sent to the room: the handler changes the record, or throws and changes nothing. */
export interface Call {
  room: RoomRecord;
  /** The member who sent it, what this member may put into a salon, and how many packs they have. */
  id: string;
  rights(): RightsList;
  decks(): number;
}

export type Handler = (call: Call, message: unknown) => void;
type Handle<Shape extends ZodRawShape> = (call: Call, message: z.output<z.ZodObject<Shape>>) => void;

export function message<Shape extends ZodRawShape>(shape: Shape, handle: Handle<Shape>): Handler {
  const schema = z.object(shape);
  return (call, input) => handle(call, parse(schema, input));
}

export function hostMessage<Shape extends ZodRawShape>(shape: Shape, handle: Handle<Shape>): Handler {
  return message(shape, (call, input) => {
    if (call.room.hostId !== call.id) throw new Refusal(403, 'Seul l’hôte du salon peut le faire.');
    handle(call, input);
  });
}

/** A host's message about what is fixed as soon as a game runs. */
export function waitingMessage<Shape extends ZodRawShape>(shape: Shape, handle: Handle<Shape>): Handler {
  return hostMessage(shape, (call, input) => {
    if (call.room.game) throw new Refusal(409, 'La partie est déjà lancée.');
    handle(call, input);
  });
}
