import { constants, createGzip } from 'node:zlib';

/**
 * Successive records of a room are nearly the same text: compressed as one long answer, each takes some hundred and fifty
 * bytes instead of two thousand, which is what a player on a phone pays for. The window holds the last few of them; twice
 * as large a one would take 60 kB more of the server's memory for each page.
 */
const ZIP = { level: 5, windowBits: 14, memLevel: 6 };

/** What Node's own synchronous functions work with, and its types don't tell. */
interface Inside {
  _handle?: {
    writeSync?(
      flush: number,
      input: Buffer,
      at: number,
      length: number,
      ...output: [Buffer, number, number]
    ): void;
  };
  /** How much room is left in the output, and how much of the input has not been read yet. */
  _writeState?: Uint32Array;
}

export interface FramePacker {
  pack(frame: string): Buffer;
  /** The end of the compressed text, after which only `close` may come. */
  finish(): Buffer;
  /** Gives the memory back. */
  close(): void;
}

const output = Buffer.allocUnsafe(64 * 1024);

/**
 * Compresses frames one after the other, on the spot: to hand such a small piece to another thread and back, as Node's
 * streams do, takes ten times as long as the work. Undefined where this version of Node has no way to do it.
 */
export function openPacker(): FramePacker | undefined {
  const zip = createGzip(ZIP);
  const { _handle: handle, _writeState: state } = zip as unknown as Inside;
  if (!handle?.writeSync || !state) return undefined;

  const write = (text: string, flush: number): Buffer => {
    const input = Buffer.from(text);
    const pieces: Buffer[] = [];
    do {
      const at = pieces.length ? input.length - state[1]! : 0;
      handle.writeSync!(flush, input, at, input.length - at, output, 0, output.length);
      pieces.push(Buffer.from(output.subarray(0, output.length - state[0]!)));
    } while (state[0] === 0);
    return pieces.length === 1 ? pieces[0]! : Buffer.concat(pieces);
  };
  return {
    pack: (frame) => write(frame, constants.Z_SYNC_FLUSH),
    finish: () => write('', constants.Z_FINISH),
    close: () => zip.close(),
  };
}

const trial = openPacker();
trial?.close();
export const canPack = trial !== undefined;
