import { availableParallelism } from 'node:os';
import { Worker } from 'node:worker_threads';
import { logError } from '../core/log';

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
  asker: string;
  resolve(key: Buffer): void;
  reject(error: Error): void;
}

const waiting: Job[] = [];
/** How much each asker has had done since everything was last done. */
const served = new Map<string, number>();
const idle: Worker[] = [];
/** What each busy thread is at. */
const jobs = new Map<Worker, Job>();

/** The longest waiting of those who have asked least: a busy network holds up itself alone. */
function takeNext(): Job | undefined {
  const times = ({ asker }: Job) => served.get(asker) ?? 0;
  const next = waiting.reduce<Job | undefined>(
    (best, job) => (best && times(best) <= times(job) ? best : job),
    undefined,
  );
  if (!next) return undefined;
  waiting.splice(waiting.indexOf(next), 1);
  served.set(next.asker, times(next) + 1);
  return next;
}

function openThread(): Worker {
  const thread = new Worker(THREAD, { eval: true, execArgv: [] });
  const finish = () => {
    const job = jobs.get(thread);
    jobs.delete(thread);
    return job;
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
  const job = takeNext();
  if (!job) {
    if (jobs.size === 0) served.clear();
    return;
  }
  const thread = idle.pop() ?? openThread();
  jobs.set(thread, job);
  const { password, salt, length, cost } = job;
  thread.ref();
  thread.postMessage({ password, salt, length, cost });
}

/** The password's digest, as soon as it is the asker's turn. */
export function digestInTurn(asker: string, digestion: Digestion): Promise<Buffer> {
  return new Promise((resolve, reject) => {
    waiting.push({ ...digestion, asker, resolve, reject });
    work();
  });
}
