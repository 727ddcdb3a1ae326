import { availableParallelism } from 'node:os';
import { Worker } from 'node:worker_threads';
import { logError } from '../core/log';
import { type Asker, fairTurns } from './fair-turns';

/**
 * Passwords are digested side by side, in threads of their own: those of Node also compress the tables' event streams.
 * One processor is left to the tables, and where there is only one, Linux gives it to them first.
 */
const MOST_THREADS = Math.min(4, Math.max(1, availableParallelism() - 1));
const THREAD = `
  const { scryptSync } = require('node:crypto');
  const { parentPort } = require('node:worker_threads');
  const { availableParallelism, setPriority } = require('node:os');
  if (process.platform === 'linux' && availableParallelism() === 1) setPriority(10);
  parentPort.on('message', ({ password, salt, length, cost }) =>
    parentPort.postMessage(scryptSync(password, salt, length, cost)));`;

export interface Digestion {
  password: string;
  salt: Uint8Array;
  length: number;
  cost: { N: number; r: number; p: number; maxmem: number };
}

interface Job extends Digestion {
  resolve(key: Buffer): void;
  reject(error: Error): void;
}

const waiting = fairTurns<Job>();
const idle: Worker[] = [];
/** What each busy thread is at, and since when. */
const jobs = new Map<Worker, { job: Job; since: number }>();
/** How long a password takes, in milliseconds: that depends on the machine, and on what else it does. */
let usual = 250;

function openThread(): Worker {
  const thread = new Worker(THREAD, { eval: true, execArgv: [] });
  const finish = () => {
    const done = jobs.get(thread);
    jobs.delete(thread);
    if (done) usual += (performance.now() - done.since - usual) / 8;
    return done?.job;
  };
  thread.on('message', (key: Uint8Array) => {
    const job = finish();
    idle.push(thread);
    // A thread that has nothing to do keeps no process from ending.
    thread.unref();
    job?.resolve(Buffer.from(key));
    work();
  });
  thread.on('error', (error) => {
    logError('A password could not be digested', error);
    finish()?.reject(error);
    work();
  });
  return thread;
}

function work(): void {
  if (idle.length === 0 && jobs.size === MOST_THREADS) return;
  const job = waiting.next();
  if (!job) return;
  const thread = idle.pop() ?? openThread();
  jobs.set(thread, { job, since: performance.now() });
  const { password, salt, length, cost } = job;
  thread.ref();
  thread.postMessage({ password, salt, length, cost });
}

/** The password's digest, as soon as it is the asker's turn. */
export function digestInTurn(asker: Asker, digestion: Digestion): Promise<Buffer> {
  return new Promise((resolve, reject) => {
    waiting.add(asker, { ...digestion, resolve, reject });
    work();
  });
}

/** How long the asker would wait for a turn, in milliseconds. */
export const waitForTurn = (asker: Asker): number => (waiting.ahead(asker) * usual) / MOST_THREADS;
