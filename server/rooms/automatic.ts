import { ARRIVAL_GRACE, HOST_GRACE, RECONNECT_GRACE, STRANGER_GRACE, turnEnd } from './clock';
import { chooseHost, leave } from './membership';
import { clearTable, guestsOf, missTurn, playRobot, replacePlayer } from './play';
import { isAttended, isAway, isQualified, participantOf, type RoomRecord, seatOf } from './record';

/** Something that happens in a room without anybody's doing. */
export interface AutomaticEvent {
  at: number;
  happen(room: RoomRecord): void;
}

function upcoming(room: RoomRecord): AutomaticEvent[] {
  const { game, turn, away, hostId, hostUntil } = room;
  const events: AutomaticEvent[] = [];
  if (turn) {
    const move = turn.robot ? playRobot : missTurn;
    events.push({ at: turnEnd(room, turn), happen: (latest) => move(latest, turn.playerId) });
  }
  if (hostUntil) {
    events.push({
      at: hostUntil,
      happen: (latest) => {
        latest.hostUntil = 0;
      },
    });
  }
  const guests = guestsOf(room);
  if (game && guests.every(({ id }) => isAway(room, id))) {
    const lastSeen = Math.max(...guests.map(({ id }) => away[id]!));
    events.push({ at: lastSeen + RECONNECT_GRACE, happen: clearTable });
  }
  for (const [id, since] of Object.entries(away)) {
    if (!isQualified(game, id) || seatOf(game, id)!.bot) continue;
    events.push({ at: since + RECONNECT_GRACE, happen: (latest) => replacePlayer(latest, id) });
  }
  for (const [id, since] of Object.entries(away)) {
    if (!holdsUpStrangers(room, id)) continue;
    const grace = participantOf(room, id)?.awaited ? ARRIVAL_GRACE : STRANGER_GRACE;
    events.push({ at: since + grace, happen: (latest) => leave(latest, id) });
  }
  for (const { id, expiresAt } of room.entryRequests) {
    events.push({ at: expiresAt, happen: (latest) => dropRequest(latest, id) });
  }
  const hostLeft = away[hostId];
  if (hostLeft !== undefined) events.push({ at: hostLeft + HOST_GRACE, happen: chooseHost });
  return events;
}

/**
 * Players who don't know each other can't call out to somebody who has closed the page: the place goes to the
 * next one. The host of a public room is the one who opened it, and may come back.
 */
const holdsUpStrangers = ({ discovery, game, hostId }: RoomRecord, id: string) =>
  discovery !== null && game === null && (discovery.kind === 'match' || id !== hostId);

function dropRequest(room: RoomRecord, id: string): void {
  room.entryRequests = room.entryRequests.filter((request) => request.id !== id);
}

/** The first thing that will happen by itself; nothing does while nobody is there. */
export function nextEvent(room: RoomRecord): AutomaticEvent | undefined {
  if (!isAttended(room)) return undefined;
  return upcoming(room).sort((a, b) => a.at - b.at)[0];
}
