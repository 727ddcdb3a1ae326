import { type AddressInfo, connect, createServer, type Socket } from 'node:net';
import type { Room } from '../shared/protocol/room';
import { recordReader } from '../shared/protocol/room-news';

const BAD_GATEWAY = '<h1>502 Bad Gateway</h1>';
const BAD_GATEWAY_REPLY = `HTTP/1.1 502 Bad Gateway\r\nContent-Type: text/html\r\nContent-Length: ${BAD_GATEWAY.length}\r\nConnection: close\r\n\r\n${BAD_GATEWAY}`;

/** One player's own way to the server, which can be cut without anybody else noticing. */
export interface PhoneLine {
  url: string;
  /** Everything that the server has said on it, in plain text. */
  heard(): string;
  /** The latest record of the player's room. */
  room(): Room | undefined;
  cut(): void;
  /** Nothing comes through any more, and neither side is told, as when a phone leaves its network. */
  hush(): void;
  /** The event streams that are open say nothing any more, and everything else goes on, as in another network. */
  move(): void;
  /** Only what the browser says gets stuck, or only what it would hear. */
  freeze(direction: 'out' | 'in'): void;
  /** The server hears the next such request, and the connection breaks with its answer; with `cuts` the whole line does. */
  loseAnswer(request: RegExp, cuts?: boolean): void;
  /** A proxy stands before a server that is away. */
  closeGateway(): void;
  mend(): void;
  close(): Promise<void>;
}

export async function openPhoneLine(server: string): Promise<PhoneLine> {
  const { hostname, port } = new URL(server);
  const sockets = new Set<Socket>();
  const sides = new Set<{ browser: Socket; game: Socket }>();
  const streams = new Set<Socket>();
  let text = '';
  let isCut = false;
  let isHushed = false;
  let isClosed = false;
  let frozen: 'out' | 'in' | undefined;
  let lost: { request: RegExp; cuts: boolean } | undefined;
  /** What the other side hears once the line is mended. */
  const untold: (() => void)[] = [];

  const line = createServer((browser) => {
    if (isCut) return browser.destroy();
    const game = connect(Number(port), hostname);
    for (const [socket, other] of [
      [browser, game],
      [game, browser],
    ]) {
      sockets.add(socket!);
      socket!
        .on('error', () => {})
        .on('close', () => {
          sockets.delete(socket!);
          if (isHushed) untold.push(() => other!.destroy());
          else other!.destroy();
        });
    }
    // Without this wish the server answers in plain text.
    let breaks: typeof lost;
    browser.on('data', (data) => {
      if (isClosed) return void browser.end(BAD_GATEWAY_REPLY);
      const said = data.toString('latin1');
      if (/^GET \S+\/events\?/.test(said)) streams.add(game);
      if (lost?.request.test(said)) {
        breaks = lost;
        lost = undefined;
      }
      game.write(said.replace(/^accept-encoding:.*\r\n/im, ''), 'latin1');
    });
    game.on('data', (data) => {
      if (breaks?.cuts) return cut();
      if (breaks) return void browser.destroy();
      text += data;
      browser.write(data);
    });
    if (isHushed || frozen === 'out') browser.pause();
    if (frozen === 'in') game.pause();
    sides.add({ browser, game });
  });
  await new Promise<void>((ready) => line.listen(0, '127.0.0.1', ready));

  /** What the page knows of its room: each record tells what is new since the one before. */
  let room: Room | undefined;
  const readRecord = recordReader();
  let read = 0;
  const cut = () => {
    isCut = true;
    for (const socket of sockets) socket.destroy();
  };
  return {
    url: `http://127.0.0.1:${(line.address() as AddressInfo).port}/`,
    heard: () => text,
    room: () => {
      const record = /data: (\{"type":"room".+)\n\n/g;
      record.lastIndex = read;
      for (let next = record.exec(text); next; next = record.exec(text)) {
        room = readRecord(JSON.parse(next[1]!));
        read = record.lastIndex;
      }
      return room;
    },
    cut,
    hush: () => {
      isHushed = true;
      for (const socket of sockets) socket.pause();
    },
    move: () => {
      for (const stream of streams) stream.pause();
    },
    freeze: (direction) => {
      frozen = direction;
      for (const side of sides) (direction === 'out' ? side.browser : side.game).pause();
    },
    loseAnswer: (request, cuts = false) => {
      lost = { request, cuts };
    },
    closeGateway: () => {
      isClosed = true;
      for (const socket of sockets) socket.destroy();
    },
    mend: () => {
      isCut = isHushed = isClosed = false;
      frozen = undefined;
      for (const socket of sockets) socket.resume();
      for (const tell of untold.splice(0)) tell();
    },
    close: async () => {
      cut();
      await new Promise((closed) => line.close(closed));
    },
  };
}
