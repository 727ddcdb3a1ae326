/*
 * Registers three routes through which players join or leave live voice, report that they cannot
 * hear each other, and pass connection data to one another. Joining and leaving change
 * `room.voices`, and a signal goes on only while sender and target both stand in that list, so a
 * page has to announce itself before it can signal. The server checks the shape of a signal and
 * hands it over without acting on what it says.
 */
import { z } from 'zod';
import { body, Refusal } from '../../core/http';
import { PLAYER } from '../../core/limits';
import { logError } from '../../core/log';
import { playerLimit } from '../../core/rate-limit';
import type { RoomServices } from '../access';
import { isAway, type RoomRecord } from '../record';
import { joinVoices, leaveVoices, mayUseVoice } from './voices';

const text = (length: number) => z.string().max(length);
const presence = z.discriminatedUnion('joined', [
  z.object({ joined: z.literal(true), page: text(64), protocol: z.int(), muted: z.boolean() }),
  z.object({ joined: z.literal(false), page: text(64) }),
]);

const connectionId = text(64).optional();
/**
 * A signal is an offer or answer, a network candidate, or a reset. Zod drops keys that are not
 * named here, so nothing else a page adds reaches the target.
 */
const signal = z.object({
  targetId: text(64),
  signal: z.union([
    z.object({
      description: z.object({ type: z.enum(['offer', 'answer']), sdp: text(40_000) }),
      connectionId,
    }),
    z.object({
      candidate: z.object({
        candidate: text(1000),
        sdpMid: text(64).nullish(),
        sdpMLineIndex: z.int().nullish(),
        usernameFragment: text(256).nullish(),
      }),
      connectionId,
    }),
    z.object({ reset: z.literal(true), connectionId }),
  ]),
});

const UNHEARD = 'Two players cannot hear each other: their devices find no direct way';
const NO_RELAY = `${UNHEARD}, and no server relays their voices (KORVANE_TURN).`;
const UNUSABLE_RELAY = `${UNHEARD}, and the relay did not help. Can players reach the address in KORVANE_TURN, and has it a realm and the secret in KORVANE_TURN_SECRET?`;

/** Live voice: who takes part in it, and what their devices tell each other to connect. The sound never comes here. */
export function registerVoice(services: RoomServices): void {
  const { api, sessions, rooms, timers, talkRules, roomOfMember } = services;
  const { requirePlayer } = sessions;
  // A missing `voices` and an empty `turn` list both count as no relay.
  const hasRelay = !!services.voices?.turn.length;
  const limitSignals = playerLimit(timers, PLAYER.voiceSignals);
  const limitBytes = playerLimit(timers, PLAYER.voiceSignalBytes);

  // Joining and signalling pass through here. Leaving does not, so a player can still go after the
  // host has switched voice off.
  const checkVoice = (room: RoomRecord, id: string) => {
    if (!room.conversation.live) throw new Refusal(403, 'L’hôte a désactivé le vocal direct.');
    if (!mayUseVoice(room, id)) throw new Refusal(403, 'Le vocal est réservé aux joueurs de la partie.');
    talkRules.requireVoice(id);
  };

  api.post('/v1/rooms/:code/voice/presence', requirePlayer, async (c) => {
    const input = await body(c, presence);
    const room = roomOfMember(c);
    const id = c.get('playerId');
    if (input.joined) {
      checkVoice(room, id);
      // Without a stream the others' signals would not arrive.
      if (isAway(room, id)) throw new Refusal(409, 'La connexion à la table est interrompue.');
    }
    // Looked up before any change, because the page that held the voice until now is needed to
    // take it out.
    const held = room.voices.find((voice) => voice.id === id);
    // The others' devices are connected to a page, and greet the next one when they see that voice go and come.
    if (input.joined && held && held.page !== input.page)
      rooms.changeVoices(room.code, id, (record) => leaveVoices(record, id, held.page));
    // If page A held the voice and B joins, A's entry went in the step before and B's is added
    // now. When A then says that it leaves, nothing matches its id and page, and B keeps the
    // voice.
    const list = rooms.changeVoices(room.code, id, (record) =>
      input.joined
        ? joinVoices(record, { id, muted: input.muted, page: input.page })
        : leaveVoices(record, id, input.page),
    );
    return c.json(list);
  });

  let isLogged = false;
  api.post('/v1/rooms/:code/voice/unreached', requirePlayer, (c) => {
    roomOfMember(c);
    if (!isLogged) logError(hasRelay ? UNUSABLE_RELAY : NO_RELAY);
    isLogged = true;
    return c.json({});
  });

  api.post('/v1/rooms/:code/voice/signal', requirePlayer, async (c) => {
    const { targetId, signal: content } = await body(c, signal);
    const room = roomOfMember(c);
    const id = c.get('playerId');
    checkVoice(room, id);
    const takesPart = (playerId: string) => room.voices.some((voice) => voice.id === playerId);
    if (!takesPart(id) || !takesPart(targetId) || talkRules.isBlocked(id, targetId)) {
      throw new Refusal(409, 'Ce joueur n’est pas dans le vocal.');
    }
    // Counted after the checks, so a signal refused above uses up neither limit. The bytes are
    // those of the whole request, not of `content` alone.
    limitSignals(c);
    limitBytes(c, (await c.req.arrayBuffer()).byteLength);
    // `from` comes from the session, so a page cannot signal in another player's name.
    rooms.tellPlayer(targetId, { type: 'voice-signal', from: id, signal: content });
    return c.json({});
  });
}
