import { Worker } from 'node:worker_threads';
import type { PushSubscription, RequestOptions } from 'web-push';

const THREAD = `
  const { workerData, parentPort } = require('node:worker_threads');
  const library = import(workerData);
  parentPort.on('message', async ({ id, subscription, message, options }) => {
    try {
      await (await library).sendNotification(subscription, message, options);
      parentPort.postMessage({ id });
    } catch (error) {
      parentPort.postMessage({ id, failure: { reason: error.message, status: error.statusCode } });
    }
  });`;

interface Failure {
  reason: string;
  /** What the push service has answered, if it has. */
  status?: number;
}

let thread: Worker | undefined;
let sent = 0;
const waiting = new Map<number, (failure?: Failure) => void>();

function openThread(): Worker {
  const opened = new Worker(THREAD, {
    eval: true,
    execArgv: [],
    workerData: import.meta.resolve('web-push'),
  });
  opened.on('message', ({ id, failure }: { id: number; failure?: Failure }) => {
    const answer = waiting.get(id);
    waiting.delete(id);
    answer?.(failure);
  });
  opened.on('error', ({ message }) => {
    thread = undefined;
    for (const answer of waiting.values()) answer({ reason: message });
    waiting.clear();
  });
  opened.unref();
  return opened;
}

/**
 * Encrypts and sends in a thread of its own: each push takes a millisecond of calculation, and there may be thousands
 * at once. Tells what went wrong, if anything did.
 */
export function sendAside(
  subscription: PushSubscription,
  message: string,
  options: RequestOptions,
): Promise<Failure | undefined> {
  thread ??= openThread();
  const id = sent++;
  thread.postMessage({ id, subscription, message, options });
  return new Promise((answer) => waiting.set(id, answer));
}
