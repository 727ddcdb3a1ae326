import { readFileSync } from 'node:fs';
import { createServer, type Server } from 'node:http';
import { createServer as createSecureServer } from 'node:https';
import { logError, logEvent } from './core/log';
import { StartError } from './core/start-error';
import type { CertificateFiles } from './settings';

const LOOK_EVERY = 60_000;

const read = ({ certificate, key }: CertificateFiles) => ({
  cert: readFileSync(certificate, 'utf8'),
  key: readFileSync(key, 'utf8'),
});

/** Where requests arrive. A certificate that has been renewed is taken without a restart. */
export function createSocket(files: CertificateFiles | undefined, lookEvery = LOOK_EVERY): Server {
  if (!files) return createServer();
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
    return { held, server: createSecureServer(held) };
  } catch (error) {
    const meant =
      'KORVANE_CERTIFICATE and KORVANE_CERTIFICATE_KEY are the PEM files of a certificate and its key';
    throw new StartError(`${meant}: ${(error as Error).message}`);
  }
}
