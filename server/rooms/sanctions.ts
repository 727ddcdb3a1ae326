import type { Services } from '../services';
import { leave, renewCode } from './membership';
import { leaveRoom } from './moving';
import { replacePlayer } from './play';
import { isQualified, seatOf } from './record';

/** A ban may have hit the wrong player: a seat in a tournament waits that long for whoever is let in again. */
const SECOND_THOUGHT = 2 * 60_000;

/** What begins or ends to hold against a player shows in the room at once, and the player hears why. */
export function followSanctions({ sanctions, rooms, timers }: Services): void {
  sanctions.onChange((id, begun) => {
    const { code } = rooms.find(rooms.whereIs(id) ?? '') ?? {};
    if (!code) return;
    const ban = begun.find(({ kind }) => kind === 'ban');
    if (ban) {
      sendAway(id, code, ban.sentence);
      return;
    }
    for (const { sentence } of begun) rooms.tellPlayer(id, { type: 'sanction', sentence });
    // Whoever may not talk is silent for everybody.
    rooms.change(code, () => {});
  });

  const sendAway = (id: string, code: string, reason: string) => {
    const { game } = rooms.find(code)!;
    const hasSeat = isQualified(game, id);
    rooms.dismiss(id, reason, hasSeat);
    rooms.change(code, (room) => {
      renewCode(room);
      if (!hasSeat) leave(room, id);
      else if (!seatOf(game, id)!.bot) replacePlayer(room, id);
    });
    if (!hasSeat) return;
    timers.after(SECOND_THOUGHT, () => {
      if (sanctions.isBanned(id) && rooms.whereIs(id) === code) leaveRoom(rooms, id);
    });
  };
}
