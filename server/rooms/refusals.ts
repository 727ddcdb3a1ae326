/*
 * Turns the name of a refusal into a Refusal that carries its HTTP status, its shared text and the
 * name itself.
 */
import { type NamedRefusal, REFUSALS, type RefusalStatus } from '../../shared/protocol/refusals';
import { Refusal } from '../core/http';

/**
 * A name without a status here fails to compile.
 */
const STATUS: Record<NamedRefusal, RefusalStatus> = {
  'room-missing': 404,
  'room-gone': 404,
  'room-full': 409,
  'room-closed': 403,
  'room-playing': 409,
  'room-moderated': 403,
  'code-replaced': 403,
  'tournament-left': 403,
  'seated-elsewhere': 409,
};

/** One of the refusals that the page knows by name. */
export const namedRefusal = (code: NamedRefusal): Refusal =>
  new Refusal(STATUS[code], REFUSALS[code], { code });
