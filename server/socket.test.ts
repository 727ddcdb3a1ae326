/*
 * Checks over real TLS connections that a listening server changes its certificate when the files
 * on disk change. Two self-signed pairs are made, one is copied to the paths the server reads, and
 * the other then replaces it one file at a time. After each step a new connection reads the name
 * in the certificate to tell which pair is in use.
 */
import { execFileSync } from 'node:child_process';
import { copyFileSync, mkdtempSync, rmSync } from 'node:fs';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { connect } from 'node:tls';
import { expect, it, onTestFinished, vi } from 'vitest';
import { createSocket } from './socket';

it('takes a renewed certificate without a restart, and keeps the former one while only half of it is there', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'korvane-certificate-'));
  const file = (name: string) => join(folder, name);
  const make = (name: string) =>
    execFileSync(
      'openssl',
      [
        ...['req', '-x509', '-newkey', 'ec', '-pkeyopt', 'ec_paramgen_curve:prime256v1', '-nodes'],
        ...['-subj', `/CN=${name}`, '-keyout', file(`${name}.key`), '-out', file(`${name}.pem`)],
      ],
      { stdio: 'pipe' },
    );
  make('old');
  make('new');
  copyFileSync(file('old.pem'), file('certificate'));
  copyFileSync(file('old.key'), file('key'));
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(console, 'log').mockImplementation(() => {});
  // Looks every 10 ms instead of every minute, so that the waits below can end in time.
  const server = createSocket({ certificate: file('certificate'), key: file('key') }, 10);
  await new Promise<void>((ready) => server.listen(0, '127.0.0.1', ready));
  onTestFinished(() => {
    server.close();
    rmSync(folder, { recursive: true });
  });
  const served = () =>
    new Promise<string>((resolve, reject) => {
      const { port } = server.address() as AddressInfo;
      const socket = connect({ port, host: '127.0.0.1', rejectUnauthorized: false }, () => {
        resolve(String(socket.getPeerCertificate().subject.CN));
        socket.destroy();
      }).on('error', reject);
    });

  expect(await served()).toBe('old');
  copyFileSync(file('new.pem'), file('certificate'));
  // The new certificate does not fit the old key, so the server refuses the pair. It looks again
  // every 10 ms but logs the same message once, which keeps the count at 1.
  await vi.waitFor(() => expect(log).toHaveBeenCalledTimes(1));
  expect(await served()).toBe('old');
  copyFileSync(file('new.key'), file('key'));
  await vi.waitFor(async () => expect(await served()).toBe('new'));
});
