/*
 * Takes written and recorded messages into a room, hands recorded sound back, and removes an
 * author's words when their profile is deleted. Both posting routes check membership, the host's
 * setting and the player's right to speak, then look for a repeated message id, and only then
 * charge the limits and call `say`. The sound lies apart from the room's message list, under the
 * id of its message, and `keepRecordings` brings the two in line after a recorded message or a
 * deletion.
 */
import { randomBytes } from 'node:crypto';
import type { Context } from 'hono';
import { z } from 'zod';
import { cleanText } from '../../../shared/clean-text';
import { LONGEST_MESSAGE } from '../../../shared/limits';
import type { ChatMessage } from '../../../shared/protocol/room';
import { AUDIO_TYPES, LONGEST_RECORDING } from '../../../shared/protocol/talk';
import { body, type Env, parse, Refusal } from '../../core/http';
import { PLAYER } from '../../core/limits';
import { playerLimit, rateLimit } from '../../core/rate-limit';
import { sendPieces } from '../../core/sending';
import type { RoomServices } from '../access';
import { participantOf, type RoomRecord } from '../record';
import { isRecording, openRecordings } from './recordings';
import { mayUseVoice } from './voices';

/**
 * Written and recorded messages count together: with 60 in the list, the next one pushes out the
 * oldest.
 */
const KEPT_MESSAGES = 60;

/**
 * Cleaning comes before the length checks, so a text of which nothing is left counts as empty.
 */
const chatText = z.object({
  text: z
    .string()
    .transform(cleanText)
    .pipe(
      z
        .string()
        .min(1, 'Écrivez d’abord un message.')
        .max(LONGEST_MESSAGE, `Le message est limité à ${LONGEST_MESSAGE} caractères.`),
    ),
});

const UNKNOWN_AUDIO = 'Ce format audio n’est pas pris en charge.';
/**
 * The 45 is written out here while the check uses `LONGEST_RECORDING`, so the two have to change
 * together.
 */
const UNKNOWN_LENGTH = 'Un message vocal dure 45 secondes au plus.';
/**
 * Headers arrive as strings: `Audio/WebM; codecs=opus` becomes `audio/webm;codecs=opus`, and an
 * empty duration becomes 0, which the minimum of 1 refuses.
 */
const recordingHeaders = z.object({
  type: z
    .string(UNKNOWN_AUDIO)
    .transform((type) => type.toLowerCase().replaceAll(' ', ''))
    .pipe(z.enum(AUDIO_TYPES, UNKNOWN_AUDIO)),
  durationMs: z
    .string(UNKNOWN_LENGTH)
    .transform(Number)
    .pipe(z.int(UNKNOWN_LENGTH).min(1, UNKNOWN_LENGTH).max(LONGEST_RECORDING, UNKNOWN_LENGTH)),
});

/** Written and recorded messages. */
export function registerMessages(services: RoomServices): void {
  const { api, store, sessions, rooms, timers, talkRules, roomOfMember } = services;
  const { requirePlayer } = sessions;
  const recordings = openRecordings(store);
  const limitSound = playerLimit(timers, PLAYER.recordedBytes);
  const chatting = rateLimit(timers, PLAYER.chatMessages);

  /** The same for a request that comes again, also after a restart. */
  const messageIdOf = (c: Context<Env>) => c.get('request') ?? randomBytes(8).toString('hex');
  // A repeat is recognised only while its message is still among the kept ones.
  const said = (room: RoomRecord, messageId: string) => room.messages.find(({ id }) => id === messageId);

  // The author must be a participant of the room, or reading the name throws; both routes check
  // membership first.
  const say = (
    room: RoomRecord,
    authorId: string,
    content: Pick<ChatMessage, 'text' | 'durationMs'>,
    id: string,
  ) => {
    const message: ChatMessage = {
      id,
      kind: content.text === undefined ? 'voice' : 'text',
      authorId,
      author: participantOf(room, authorId)!.name,
      createdAt: rooms.timeIn(room.code),
      ...content,
    };
    rooms.tell(room.code, { type: 'chat', message }, (record) => {
      record.messages = [...record.messages, message].slice(-KEPT_MESSAGES);
    });
    return message;
  };

  // Looks the room up again to work from its current list. Ids of written messages may go along,
  // as no recording matches them.
  const keepRecordings = (code: string) =>
    recordings.keep(
      code,
      rooms.find(code)!.messages.map(({ id }) => id),
    );
  // Whoever deletes their profile takes back what they have said, also where they no longer are.
  sessions.onDelete((id) => {
    for (const code of rooms.roomsWithWordsOf(id)) {
      // Rooms that can't be found, or hold no message of this author, are left unchanged.
      if (!rooms.find(code)?.messages.some(({ authorId }) => authorId === id)) continue;
      rooms.change(code, (room) => {
        room.messages = room.messages.filter(({ authorId }) => authorId !== id);
      });
      keepRecordings(code);
    }
  });

  // Counted per player and not per room, with one allowance for written and recorded messages.
  const checkPace = (id: string) => {
    chatting.take(id, 'Vous écrivez très vite. Patientez quelques secondes.');
  };

  api.post('/v1/rooms/:code/chat', requirePlayer, async (c) => {
    const content = await body(c, chatText);
    // Nothing is awaited from here to `say`, so a repeat of this request can't slip in between the
    // search for its id and the adding.
    const room = roomOfMember(c);
    const id = c.get('playerId');
    if (!room.conversation.text) throw new Refusal(403, 'L’hôte a désactivé les messages écrits.');
    talkRules.requireVoice(id);
    const messageId = messageIdOf(c);
    const known = said(room, messageId);
    // A repeat gets the stored message back before the pace is charged, and the room doesn't hear
    // it twice.
    if (known) return c.json(known);
    checkPace(id);
    return c.json(say(room, id, content, messageId));
  });

  api.post('/v1/rooms/:code/chat/voice', requirePlayer, async (c) => {
    // Checked before the body is read, so a wrong type or duration is refused without taking in
    // the sound.
    const { type, durationMs } = parse(recordingHeaders, {
      type: c.req.header('Content-Type'),
      durationMs: c.req.header('X-Audio-Duration'),
    });
    const audio = Buffer.from(await c.req.arrayBuffer());
    if (!audio.length) throw new Refusal(400, 'Ce message vocal est vide.');
    if (!isRecording({ type, audio })) throw new Refusal(400, UNKNOWN_AUDIO);
    const room = roomOfMember(c);
    const id = c.get('playerId');
    if (!room.conversation.recorded) throw new Refusal(403, 'L’hôte a désactivé les messages vocaux.');
    if (!mayUseVoice(room, id))
      throw new Refusal(403, 'Les messages vocaux sont réservés aux joueurs de la partie.');
    talkRules.requireVoice(id);
    const messageId = messageIdOf(c);
    const known = said(room, messageId);
    if (known) return c.json(known);
    checkPace(id);
    limitSound(c, audio.length);
    // Whoever hears of the message may fetch it at once.
    recordings.save(room.code, messageId, id, { type, audio });
    const message = say(room, id, { durationMs }, messageId);
    // Must follow `say`: before it, the new id would be missing from the list and the sound just
    // saved would be deleted.
    keepRecordings(room.code);
    return c.json(message);
  });

  api.get('/v1/rooms/:code/audio/:id', requirePlayer, (c) => {
    // The search is tied to the member's own room, so a message id from another room finds
    // nothing.
    const recording = recordings.find(roomOfMember(c).code, c.req.param('id'));
    if (!recording) throw new Refusal(404, 'Ce message vocal n’est plus disponible.');
    c.header('Content-Type', recording.type);
    c.header('Cache-Control', 'no-store');
    c.header('X-Content-Type-Options', 'nosniff');
    return sendPieces(c, recording.pieces, recording.size);
  });
}
