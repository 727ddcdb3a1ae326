import { type AddressInfo, connect, createServer, type Socket } from 'node:net';
import type { Room } from '../shared/protocol/room';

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
  mend(): void;
  close(): Promise<void>;
}

export async function openPhoneLine(server: string): Promise<PhoneLine> {
  const { hostname, port } = new URL(server);
  const sockets = new Set<Socket>();
  let text = '';
  let isCut = false;
  let isHushed = false;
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
    browser.on('data', (data) =>
      game.write(data.toString('latin1').replace(/^accept-encoding:.*\r\n/im, ''), 'latin1'),
    );
    game.on('data', (data) => {
      text += data;
      browser.write(data);
    });
    if (isHushed) browser.pause();
  });
  await new Promise<void>((ready) => line.listen(0, '127.0.0.1', ready));

  const cut = () => {
    isCut = true;
    for (const socket of sockets) socket.destroy();
  };
  return {
    url: `http://127.0.0.1:${(line.address() as AddressInfo).port}/`,
    heard: () => text,
    room: () => {
      const last = text.slice(text.lastIndexOf('data: {"type":"room"')).match(/^data: (.+)\n\n/);
      return last ? (JSON.parse(last[1]!).room as Room) : undefined;
    },
    cut,
    hush: () => {
      isHushed = true;
      for (const socket of sockets) socket.pause();
    },
    mend: () => {
      isCut = isHushed = false;
      for (const socket of sockets) socket.resume();
      for (const tell of untold.splice(0)) tell();
    },
    close: async () => {
      cut();
      await new Promise((closed) => line.close(closed));
    },
  };
}
