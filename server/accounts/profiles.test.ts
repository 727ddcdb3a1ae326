/*
 * Runs a real server with two players in one room and follows a profile from the post to what the
 * other player sees: the presence list for name and portrait, the avatar route for the photo
 * itself. The pictures are built by hand, with just the bytes that the server's check reads, so
 * that sizes and sides can lie. The last test opens the database to see what was stored.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openStore } from '../core/database';
import { player, serve, servePublishing, type TestPlayer } from '../test-kit';

const MOST_PHOTO_BYTES = 675_000;

/**
 * The name of the part stands at 12, its size at 16 and its content from 20 on; hence bytes - 20.
 * Width and height follow at 21 as two numbers of 14 bits, each one less than the side: 512 is
 * written as 511. The shade fills the rest, so another shade makes another photo with another
 * revision.
 */
function picture(kind: string, bytes = 60, shade = 1, side = 512): Buffer {
  const image = Buffer.alloc(bytes, shade);
  image.write('RIFF', 0);
  image.write(`${kind}VP8L`, 8);
  image.writeUInt32LE(bytes - 20, 16);
  image.writeUInt32LE((side - 1) | ((side - 1) << 14), 21);
  return image;
}
/** The same inside a frame that says its own size, as pictures with transparent parts have it. */
function framed(side: number, inner = 512): Buffer {
  // Eight bytes of name and size, then ten of content. The sides stand at 4 and 7 of the content,
  // thus at 12 and 15 here, in three bytes each and again less one.
  const frame = Buffer.alloc(18);
  frame.write('VP8X', 0);
  frame.writeUInt32LE(10, 4);
  for (const at of [12, 15]) frame.writeUIntLE(side - 1, at, 3);
  const image = picture('WEBP', 60, 1, inner);
  // The frame goes between the 12 bytes of the file's header and the picture's own part.
  return Buffer.concat([image.subarray(0, 12), frame, image.subarray(12)]);
}
const address = (image: Buffer, type = 'webp') => `data:image/${type};base64,${image.toString('base64')}`;

let server: Awaited<ReturnType<typeof serve>>;
let ana: TestPlayer;
let leo: TestPlayer;
let code: string;

beforeEach(async () => {
  server = await serve();
  [ana, leo] = await Promise.all([player(server.origin, 'Ana'), player(server.origin, 'Léo')]);
  code = (await ana.post('/v1/rooms')).data.code;
  await leo.post(`/v1/rooms/${code}/join`);
});
afterEach(() => server.close());

const photoFor = ({ session }: TestPlayer, id = ana.id) =>
  fetch(`${server.origin}/v1/profiles/${id}/avatar`, {
    headers: { Authorization: `Bearer ${session.token}` },
  });
/**
 * Ana as Léo gets to see her, not as she sees herself.
 */
const anaAtTable = async () =>
  (await leo.get(`/v1/rooms/${code}/presence`)).data.members.find(({ id }) => id === ana.id)!;
/**
 * An undefined photo drops out of the JSON, which the server takes as a photo removed, since the
 * avatar makes this a whole profile.
 */
const publish = (avatarPhoto?: string, avatar = 'photo') =>
  ana.post('/v1/profile', { name: 'Ana', avatar, avatarPhoto, bio: 'Bonsoir' });

it('shows a photo to whoever sits in the same room, as long as it is the portrait', async () => {
  const photo = picture('WEBP');
  await publish(address(photo));
  const { avatarRevision } = await anaAtTable();
  expect(avatarRevision).toMatch(/^\d+$/);
  const reply = await photoFor(leo);
  expect([reply.status, reply.headers.get('Content-Type')]).toEqual([200, 'image/webp']);
  expect(Buffer.from(await reply.arrayBuffer()).equals(photo)).toBe(true);
  const stranger = await player(server.origin, 'Zoé');
  // Zoé is in no room with Ana, and gets the same 404 as for a photo that doesn't exist.
  expect((await photoFor(stranger)).status).toBe(404);

  await ana.post('/v1/profile', { name: 'Anaïs' });
  expect(await anaAtTable(), 'a new name alone leaves the photo').toMatchObject({
    name: 'Anaïs',
    avatarRevision,
  });
  await publish(address(picture('WEBP', 60, 2)));
  expect((await anaAtTable()).avatarRevision).not.toBe(avatarRevision);
  // The photo is sent along but another avatar is chosen: it has no revision then and isn't handed
  // out.
  await publish(address(photo), 'toon-3');
  expect(await anaAtTable()).toMatchObject({ avatar: 'toon-3' });
  expect((await photoFor(leo)).status).toBe(404);
  await publish(undefined);
  expect((await photoFor(leo)).status, 'the photo was taken away').toBe(404);

  await publish(address(photo));
  // Ana's photo is still there; only the room they shared is gone for Léo.
  await leo.say(code, { type: 'leave' });
  expect((await photoFor(leo)).status).toBe(404);
});

// The limit itself is still allowed, one byte more is not. A side of 16,384 is the most that 14
// bits can say: squared, at four bytes a pixel, that makes a gigabyte out of a file of 60 bytes.
// Frame and picture are measured separately, so neither can hide behind the other. The first 30
// bytes of a framed photo are header and frame alone.
it.each([
  ['the largest photo', address(picture('WEBP', MOST_PHOTO_BYTES)), 200],
  ['a larger one', address(picture('WEBP', MOST_PHOTO_BYTES + 1)), 404],
  ['a framed one', address(framed(512)), 200],
  ['one that takes a gigabyte to show', address(picture('WEBP', 60, 1, 16_384)), 404],
  ['a large frame around a small one', address(framed(16_384)), 404],
  ['a small frame around a large one', address(framed(512, 16_384)), 404],
  ['a frame without a picture', address(framed(512).subarray(0, 30)), 404],
  ['another kind of picture', address(picture('WEBP'), 'png'), 404],
  ['something that only says it is WebP', address(picture('WAVE')), 404],
  ['no address', '<svg onload=alert(1)>', 404],
])('keeps the profile whatever the photo is: %s', async (_, avatarPhoto, status) => {
  expect((await publish(avatarPhoto)).status).toBe(200);
  expect((await photoFor(leo)).status).toBe(status);
  // The others must not be told of a photo that they cannot fetch.
  expect((await anaAtTable()).avatarRevision !== undefined).toBe(status === 200);
});

// The game has begun with the old name, so the change has to reach a seat that is already taken.
it('puts a new name on the seat of a running game', async () => {
  await ana.say(code, { type: 'start' });
  await leo.post('/v1/profile', { name: 'Léon' });
  const { game } = (await ana.get(`/v1/rooms/${code}/presence`)).data;
  expect(game!.players.map(({ name }) => name)).toEqual(['Ana', 'Léon']);
});

it('keeps every privacy choice of the page and no invented one, because each search reads them', async () => {
  const { origin, data } = await servePublishing();
  const zoe = await player(origin, 'Zoé');
  // Thousands of invented keys would make the stored profile large if they were kept.
  const filler = Object.fromEntries(Array.from({ length: 9999 }, (_, index) => [`k${index}`, 'everyone']));
  await zoe.post('/v1/profile', {
    avatar: 'gold',
    privacy: { ...filler, search: 'nobody', stats: 'nobody' },
  });
  const store = openStore(data);
  // The name is missing from the stored profile because it has a column of its own.
  const [profile] = store.prepare('SELECT profile FROM players').pluck().all() as string[];
  store.close();
  expect(JSON.parse(profile)).toEqual({ avatar: 'gold', privacy: { search: 'nobody', stats: 'nobody' } });
});
