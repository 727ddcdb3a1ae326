import { type ZodRawShape, z } from 'zod';
import type { RightsList } from '../../shared/cosmetic-access';
import { parse, Refusal } from '../core/http';
import type { RoomRecord } from './record';

/** What a member wants of the room: the handler changes the record, or throws and changes nothing. */
export interface Call {
  room: RoomRecord;
  /** The member who wants it, what this member may put into a salon, and how many packs they have. */
  id: string;
  rights(): RightsList;
  decks(): number;
}

export type Handler = (call: Call, message: unknown) => void;
type Handle<Shape extends ZodRawShape> = (call: Call, message: z.output<z.ZodObject<Shape>>) => void;

export function command<Shape extends ZodRawShape>(shape: Shape, handle: Handle<Shape>): Handler {
  const schema = z.object(shape);
  return (call, input) => handle(call, parse(schema, input));
}

export function hostCommand<Shape extends ZodRawShape>(shape: Shape, handle: Handle<Shape>): Handler {
  return command(shape, (call, input) => {
    if (call.room.hostId !== call.id) throw new Refusal(403, 'Seul l’hôte du salon peut le faire.');
    handle(call, input);
  });
}

/** What the host may settle until a game runs. */
export function waitingCommand<Shape extends ZodRawShape>(shape: Shape, handle: Handle<Shape>): Handler {
  return hostCommand(shape, (call, input) => {
    if (call.room.game) throw new Refusal(409, 'La partie est déjà lancée.');
    handle(call, input);
  });
}
