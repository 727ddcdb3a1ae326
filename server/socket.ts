import { readFileSync } from 'node:fs';
import { createServer, type Server } from 'node:http';
import { createServer as createSecureServer } from 'node:https';
import { logError, logEvent } from './core/log';
import { takeOneAtATime } from './core/one-at-a-time';
import { StartError } from './core/start-error';
import type { CertificateFiles } from './settings';

const LOOK_EVERY = 60_000;
/**
 * How long an idle connection stays open, in milliseconds. The page asks something every few seconds, and a new encrypted
 * connection costs a player more than the question.
 */
const LINE_KEPT = 75_000;
/** Of the first line and all headers together: browsers send one or two thousand, and some cookies of others. */
const HEAD_BYTES = 10 * 1024;
const OPTIONS = { keepAliveTimeout: LINE_KEPT, maxHeaderSize: HEAD_BYTES };

function prepared<S extends Server>(server: S): S {
  // Whoever takes nothing of an answer for so long has gone away without a word, and the rest would wait in memory for ever.
  server.timeout = 2 * LINE_KEPT;
  takeOneAtATime(server);
  return server;
}

const read = ({ certificate, key }: CertificateFiles) => ({
  cert: readFileSync(certificate, 'utf8'),
  key: readFileSync(key, 'utf8'),
});

/** Where requests arrive. A certificate that has been renewed is taken without a restart. */
export function createSocket(files?: CertificateFiles, lookEvery = LOOK_EVERY): Server {
  if (!files) return prepared(createServer(OPTIONS));
  let { held, server } = openWith(files);
  let complaint = '';
  const look = () => {
    try {
      const found = read(files);
      if (found.cert === held.cert && found.key === held.key) return;
      // Fails while only one of the two files is new.
      server.setSecureContext(found);
      held = found;
      complaint = '';
      logEvent('The renewed certificate is in use.');
    } catch (error) {
      const { message } = error as Error;
      if (message !== complaint) logError(`The former certificate stays in use: ${message}`);
      complaint = message;
    }
  };
  setInterval(look, lookEvery).unref();
  return server;
}

function openWith(files: CertificateFiles) {
  try {
    const held = read(files);
    return { held, server: prepared(createSecureServer({ ...OPTIONS, ...held })) };
  } catch (error) {
    const meant =
      'KORVANE_CERTIFICATE and KORVANE_CERTIFICATE_KEY are the PEM files of a certificate and its key';
    throw new StartError(`${meant}: ${(error as Error).message}`);
  }
}
