/*
 * Draws the host's form for the number of players in a room with strangers and sends the number to
 * the room. What is typed goes into `typed`, so a redraw in between doesn't lose it. Submitting
 * either clears that entry or stores the refusal beside it, and the render at the end shows the
 * outcome.
 */
import type { Room } from '../../../shared/protocol/room';
import { registerFields, registerForms } from '../../core/actions';
import { hub } from '../../core/hub';
import { roomMessage } from '../../core/room-message';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { field, html, type Markup } from '../../kit';

const MOST_PLACES = 20;

/** What the host is typing; each record of the room draws the page anew. */
let typed: { code: string; capacity?: string; refusal?: string } = { code: '' };

/** The number of players for a room that strangers share. */
export function discoveryRoomHostFields(
  { code, members, discovery }: Room,
  isHost: boolean,
): Markup | undefined {
  if (!isHost) return undefined;
  // An entry typed for another room is ignored. With nothing typed here, the field shows the
  // capacity that the room has.
  const { capacity = discovery!.capacity, refusal } = typed.code === code ? typed : { refusal: '' };
  // The minimum can't fall below the members already in: five members give 5, a single one gives
  // 2.
  return html`<form data-room-capacity-form class="stack">${field(
    'Nombre de joueurs',
    html`<input type="number" name="capacity" inputmode="numeric" required step="1" min="${Math.max(2, members.length)}" max="${MOST_PLACES}" value="${capacity}" data-room-capacity>`,
  )}<div class="cluster"><button type="submit" class="btn">Modifier le nombre de joueurs</button><button type="button" class="btn link" data-route="rules">Modifier les règles</button></div><p class="notice error" role="alert"${!refusal && html` hidden`}>${refusal}</p></form>`;
}

registerFields({
  roomCapacity: {
    // Replacing the whole entry also drops the refusal of the last attempt, which is gone at the
    // next render.
    input: (_, { value }) => {
      typed = { code: state.online.room!.code, capacity: value };
    },
  },
});

registerForms({
  async '[data-room-capacity-form]'(_, fields) {
    const { code } = state.online.room!;
    const capacity = String(fields.get('capacity'));
    try {
      await roomMessage({ type: 'configureRoom', capacity: Number(capacity) });
      typed = { code };
      toast('Le nombre de joueurs est mis à jour. Chaque participant confirme à nouveau.');
      return true;
    } catch (error) {
      typed = { code, capacity, refusal: (error as Error).message };
      return false;
    } finally {
      hub.render();
    }
  },
});
