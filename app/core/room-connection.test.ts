/*
 * Runs createRoomConnection against a network, a session source and timers that the tests work by
 * hand. Each request becomes a Stream that waits until a test refuses or accepts it, and a retry
 * happens when a test runs the recorded timer. The callbacks write to one log, whose order shows
 * what the connection reported and when. State, options and lists are made anew before each test,
 * and many tests begin with connected(), which leaves an open stream and an empty log.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import type { Session } from '../../shared/protocol/session';
import { createRoomConnection, type RoomConnectionOptions } from './room-connection';

const SERVER = 'https://jeu.example';
const CODE = 'AB12CD';

/** One request for an event stream, answered by hand. */
class Stream {
  /**
   * Set by accept(), so send() and end() work only after it.
   */
  private writer!: ReadableStreamDefaultController<Uint8Array>;
  private answer!: (response: Response) => void;
  /**
   * The promise runs its executor at once, so answer is ready as soon as the object exists, before
   * the connection has received the response.
   */
  readonly response = new Promise<Response>((resolve) => (this.answer = resolve));
  /**
   * Becomes true when the connection cancels the body. An end() from the server's side leaves it
   * false, so it tells who gave up the stream.
   */
  closed = false;
  constructor(
    readonly address: string,
    readonly options: RequestInit,
  ) {}
  refuse(status: number, reply = {}) {
    this.answer(Response.json(reply, { status }));
    return settle();
  }
  accept() {
    const start = (writer: typeof this.writer) => void (this.writer = writer);
    const cancel = () => void (this.closed = true);
    this.answer(new Response(new ReadableStream({ start, cancel })));
    return settle();
  }
  /**
   * The chunks are queued without a pause between them, so several can be waiting when the
   * connection reads.
   */
  send(...chunks: (string | Uint8Array)[]) {
    for (const chunk of chunks) this.writer.enqueue(typeof chunk === 'string' ? bytes(chunk) : chunk);
    return settle();
  }
  end() {
    this.writer.close();
    return settle();
  }
}

const bytes = (text: string) => new TextEncoder().encode(text);
/**
 * A real pause of 5 ms in which pending promises and stream reads can finish. It does not touch
 * the recorded timers.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve, 5));
const frame = (message: object) => `data: ${JSON.stringify(message)}\n\n`;

let streams: Stream[];
let timers: { run: () => void; delay: number }[];
let log: unknown[];
let state: RoomConnectionOptions['state'];
let options: RoomConnectionOptions;
let server: string;

const player = (id: string, changes: Partial<Session> = {}): Session => ({
  id,
  token: `token-${id}`,
  ...changes,
});

beforeEach(() => {
  [streams, timers, log, server] = [[], [], [], SERVER];
  state = { online: { connection: 'disconnected' }, auths: { [SERVER]: player('me') } };
  options = {
    state,
    // Reads the variable at each call, so a test can move the player to another server while a
    // stream is open.
    serverUrl: () => server,
    session: async () => {
      log.push('session');
      state.auths[SERVER] = player('renewed');
    },
    onRoom: (_, room) => log.push(room.hostId),
    onMessage: (message) => log.push(message),
    onDisconnected: () => log.push('lost'),
    request: (address, init) => {
      const stream = new Stream(address, init);
      streams.push(stream);
      return stream.response;
    },
    // push returns the new length, so the first timer gets handle 1, and clearTimer subtracts one
    // to find it. A cleared timer stays in the list with an empty run, which means that
    // timers.length counts cleared ones too.
    setTimer: (run, delay) => timers.push({ run, delay }),
    clearTimer: (timer) => void (timers[(timer as number) - 1]!.run = () => {}),
  };
});

async function connected() {
  const connection = createRoomConnection(options);
  connection.connect(CODE, () => log.push(state.online.connection));
  // The request is not made within connect itself, so streams[0] exists only after this pause.
  await settle();
  await streams[0]!.accept();
  // Empties the array in place, so the tests see only what happens after the connection was made.
  log.length = 0;
  return { connection, stream: streams[0]! };
}

// The same message in different wrappings must give one identical entry. In the last row the two
// bytes of 'é' and the characters of the line ends arrive apart, so the reader must hold
// incomplete pieces until the rest comes.
it.each<[string, (string | Uint8Array)[]]>([
  ['in one line', ['data: {"type":"x","text":"é"}\n\n']],
  ['with the line ends of another system', ['data:{"type":"x","text":"é"}\r\n\r\n']],
  ['over several lines', ['event: message\nid: 4\ndata: {"type":"x",\ndata: "text":"é"}\n\n']],
  ['after a sign of life', [': still here\n\nretry: 5\n\ndata: {"type":"x","text":"é"}\n\n']],
  [
    'cut into single bytes',
    [...bytes('data: {"type":"x","text":"é"}\r\n\r\n')].map((byte) => Uint8Array.of(byte)),
  ],
])('reads a message %s', async (_, chunks) => {
  const { stream } = await connected();
  await stream.send(...chunks);
  expect(log).toEqual([{ type: 'x', text: 'é' }]);
  expect(state.online.connection).toBe('connected');
});

it('asks as the player, and installs the records of its own room only', async () => {
  const { stream } = await connected();
  expect(stream.address).toMatch(`${SERVER}/v1/rooms/${CODE}/events?page=`);
  expect(stream.options.headers).toEqual({ Authorization: 'Bearer token-me' });
  // The first record names another room and must leave no trace. The second is installed before
  // the change is reported, hence 'host' and then 'connected'.
  await stream.send(
    frame({ type: 'room', room: { code: 'FFFFFF', hostId: 'stranger' } }),
    frame({ type: 'room', room: { code: CODE, hostId: 'host' } }),
  );
  expect(log).toEqual(['host', 'connected']);
});

it('shows records that have piled up as one', async () => {
  const { stream } = await connected();
  const records = ['a', 'b', 'c'].map((hostId) => frame({ type: 'room', room: { code: CODE, hostId } }));
  await stream.send(...records);
  // Each record is installed, but the costlier step of reporting the change happens once, after
  // the last.
  expect(log).toEqual(['a', 'b', 'c', 'connected']);
});

it('waits longer after each failure, and starts afresh once it was connected', async () => {
  createRoomConnection(options).connect(CODE, () => {});
  await settle();
  for (let failure = 0; failure < 5; failure++) {
    await streams.at(-1)!.refuse(503);
    timers.at(-1)!.run();
    await settle();
  }
  expect(state.online.connection).toBe('reconnecting');
  await streams.at(-1)!.accept();
  await streams.at(-1)!.end();
  // Five failures double the wait from 1000 up to the ceiling of 8000. The sixth stream was
  // accepted before it ended, so the count starts again at 1000.
  expect(timers.map(({ delay }) => delay)).toEqual([1000, 2000, 4000, 8000, 8000, 1000]);
});

it('waits for its turn in a crowd without a word of a lost connection', async () => {
  createRoomConnection(options).connect(CODE, () => log.push(state.online.connection));
  await settle();
  // Same status as an ordinary failure, but the code 'crowded' makes it a wait of 0.01 seconds. It
  // passes in real time and not through setTimer, so no timer is recorded and 'reconnecting' never
  // appears.
  await streams[0]!.refuse(503, { code: 'crowded', retryAfterSeconds: 0.01 });
  await vi.waitFor(() => expect(streams).toHaveLength(2));
  await streams[1]!.accept();
  expect([log, timers]).toEqual([['connecting', 'connected'], []]);
});

it('waits no longer than the network is away', async () => {
  const { connection, stream } = await connected();
  connection.hurry();
  expect(stream.closed, 'nothing is wrong with it').toBe(false);
  await stream.end();
  // The ended stream has left a retry waiting. This call opens the next stream at once instead.
  connection.hurry();
  await settle();
  expect(streams).toHaveLength(2);

  // The line over which this one was asked for is gone.
  connection.hurry();
  await settle();
  expect(streams[1]!.options.signal!.aborted).toBe(true);
  await streams[2]!.accept();
  // The retry from the first loss was overtaken by hurry(), so running it now must not open a
  // fourth stream.
  timers[0]!.run();
  await settle();
  expect([streams.length, state.online.connection]).toEqual([3, 'connected']);
});

it('answers when the server asks whether it is there, and opens the stream again when that fails', async () => {
  const { connection, stream } = await connected();
  // The question comes as a comment line of the event stream, and its id goes back in the body of
  // a separate request. Here streams[1] and streams[2] are such answers, and streams[3] is the
  // next event stream.
  await stream.send(': alive 7f\n\n');
  const [, answer] = streams;
  expect([answer.address, answer.options.body]).toEqual([
    `${SERVER}/v1/rooms/${CODE}/alive`,
    '{"stream":"7f"}',
  ]);
  await answer.accept();
  await answer.end();
  expect([stream.closed, log]).toEqual([false, []]);

  await stream.send(': alive 7f\n\n');
  await streams[2].refuse(409);
  expect([stream.closed, log]).toEqual([true, ['lost', 'reconnecting']]);

  timers[0].run();
  await settle();
  await streams[3].accept();
  connection.reopen();
  await settle();
  // Unlike hurry(), reopen() gives up a stream that works, and the new attempt goes through a
  // second timer.
  expect([streams[3].closed, timers.length]).toEqual([true, 2]);
});

it('takes what cannot be read for a broken stream', async () => {
  const { stream } = await connected();
  // The sound frame behind the broken one must not be handled either: the log shows the loss and
  // no message.
  await stream.send('data: {"type":\n\n', frame({ type: 'x' }));
  expect(log).toEqual(['lost', 'reconnecting']);
  expect(stream.closed).toBe(true);
  expect(timers).toHaveLength(1);
});

// The session is replaced without telling the connection, which notices when the next frame
// arrives and does not deliver that frame. A new token for the same player earns one retry;
// another player, a revoked session or none earns no retry.
it.each<[string, Session | undefined, number]>([
  ['renewed', player('me', { token: 'new' }), 1],
  ['that of another player', player('other'), 0],
  ['revoked', player('me', { revoked: true }), 0],
  ['gone', undefined, 0],
])('opens the stream again when the session is %s: %s', async (_, next, retries) => {
  const { stream } = await connected();
  state.auths[SERVER] = next as Session;
  await stream.send(frame({ type: 'x' }));
  expect(log.filter((entry) => entry !== 'lost' && entry !== 'reconnecting')).toEqual([]);
  expect(timers).toHaveLength(retries);
});

// A session with 30 seconds left is treated like a missing one: it is renewed before the request,
// which then carries the new token.
it.each([undefined, player('me', { expiresAt: Date.now() + 30_000 })])(
  'opens a session first where there is none that lasts: %j',
  async (held) => {
    state.auths[SERVER] = held as Session;
    createRoomConnection(options).connect(CODE, () => {});
    await settle();
    expect(log).toEqual(['session']);
    expect(streams[0]!.options.headers).toEqual({ Authorization: 'Bearer token-renewed' });
  },
);

it('stays closed once it was closed, whatever was under way', async () => {
  const connection = createRoomConnection(options);
  connection.connect(CODE, () => {});
  await settle();
  connection.disconnect();
  // The answer arrives after the room was closed and must not bring the connection back.
  await streams[0]!.accept();

  connection.connect(CODE, () => {});
  await settle();
  await streams[1]!.refuse(500);
  connection.disconnect();
  timers[0]!.run();
  await settle();
  expect(streams).toHaveLength(2);
  expect(streams.every((stream) => stream.options.signal!.aborted)).toBe(true);
  expect(state.online.connection).toBe('disconnected');
});

it('keeps one stream, that of the last room', async () => {
  const { connection, stream } = await connected();
  connection.connect('FFFFFF', () => {});
  await settle();
  expect(stream.closed).toBe(true);
  expect(streams[1]!.address).toContain('FFFFFF');
  // Giving up the old stream for another room is no failure, so no retry is planned.
  expect(timers).toHaveLength(0);
});

it('handles nothing more once a message has closed the room', async () => {
  // Replaced before connected() hands the options over. The connection it names is declared
  // further down, which works because no message arrives until then.
  options.onMessage = () => {
    log.push('closed');
    connection.disconnect();
  };
  const { connection, stream } = await connected();
  // Both messages come in one chunk, so the second has already been received when the first closes
  // the room. It must still be left unhandled.
  await stream.send(frame({ type: 'discovery-closed' }) + frame({ type: 'x' }));
  expect(log).toEqual(['closed']);
  expect(stream.closed).toBe(true);
});

it('forgets the stream of a server that the player left', async () => {
  const { stream } = await connected();
  server = 'https://autre.example';
  await stream.end();
  // The room belonged to the server that was left, so the end of its stream plans no retry.
  expect(timers).toHaveLength(0);
});
