/*
 * Keeps an event stream open for each page that asks for one, writing to Node's response directly
 * instead of through Hono. rooms.listen returns the function that ends the stream, and a map ties
 * it to the session, so that a revoked session loses its streams. Pages answer keep-alives at a
 * second address, where a 409 tells them that their stream is gone.
 */
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response';
import { z } from 'zod';
import { KEEPS_PARTS } from '../../shared/protocol/room-news';
import { REPLACEMENT } from '../accounts/exchanges';
import { regularPlayers } from '../accounts/regulars';
import { body, Refusal } from '../core/http';
import { SIZES } from '../core/limits';
import { networkCrowd, networkOf } from '../core/network';
import { underWay } from '../core/under-way';
import type { RoomServices } from './access';
import { canPack } from './frame-packer';

const signOfLife = z.object({ stream: z.string().max(20) });

/** The streams by which the members' pages hear of everything that happens in their room. */
export function registerEvents({ api, store, sessions, timers, rooms, roomOfMember }: RoomServices): void {
  const { requirePlayer } = sessions;
  const regular = regularPlayers(store, timers);
  const enter = networkCrowd(SIZES.networkPages, (id) => !regular(id));
  const noteUnread = underWay();
  /** How to end each open stream, and the session that has opened it. */
  const sessionOfStream = new Map<() => void, string>();
  sessions.onRevoke((ids, replaced) => {
    for (const [hangUp, id] of sessionOfStream) {
      // A session that was replaced by another keeps its streams for a moment longer; this test
      // comes first, so the delay holds even if its id is also in the list.
      if (id === replaced) timers.after(REPLACEMENT, hangUp);
      else if (ids.includes(id)) hangUp();
    }
  });

  api.get('/v1/rooms/:code/events', requirePlayer, (c) => {
    const { code } = roomOfMember(c);
    const response = c.env.outgoing!;
    const network = networkOf(c);
    // hangUp is declared further down. The arrow reads it only when called, which must not happen
    // before rooms.listen has returned.
    const leave = enter(c, () => hangUp());
    response.once('close', leave);
    // Counts the streams that are open now: beyond the limit new ones go out unpacked, and those
    // already packed stay so.
    const mayPack = canPack && sessionOfStream.size < SIZES.packedPages;
    const zipped = mayPack && /\bgzip\b/.test(c.req.header('Accept-Encoding') ?? '');
    response.writeHead(200, {
      ...Object.fromEntries(c.res.headers),
      ...(zipped && { 'Content-Encoding': 'gzip' }),
      'Content-Type': 'text/event-stream; charset=utf-8',
      'Cache-Control': 'no-store',
      // Proxies must hand each frame on at once.
      'X-Accel-Buffering': 'no',
    });
    // Node would otherwise hold the headers back until the first write, and the page would not
    // know that its stream is open.
    response.flushHeaders();
    const hangUp = rooms.listen(code, c.get('playerId'), response, {
      page: c.req.query('page'),
      network,
      noteUnread: (bytes) => noteUnread(network, response, bytes),
      zipped,
      keepsParts: c.req.query(KEEPS_PARTS) !== undefined,
    });
    sessionOfStream.set(hangUp, c.get('sessionId'));
    // Without this, closed streams would stay in the map and use up the places for packed ones.
    response.once('close', () => sessionOfStream.delete(hangUp));
    return RESPONSE_ALREADY_SENT;
  });

  // The answer to a keep-alive. A page whose stream is closed here opens another one.
  api.post('/v1/rooms/:code/alive', requirePlayer, async (c) => {
    const { stream } = await body(c, signOfLife);
    const { code } = roomOfMember(c);
    if (!rooms.hear(code, c.get('playerId'), stream))
      throw new Refusal(409, 'La connexion au salon est fermée.');
    return c.json({});
  });
}
