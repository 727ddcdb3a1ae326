/*
 * Plays a small SMTP server that keeps each line it hears, then sends one mail through mailerOf
 * twice: with a password in the server's address and without. The greeting lists AUTH but not
 * STARTTLS, so the first attempt has to fail before anything confidential leaves, and the second
 * has to get through unencrypted.
 */
import { type AddressInfo, createServer } from 'node:net';
import { createInterface } from 'node:readline';
import { expect, it, onTestFinished, vi } from 'vitest';
import { mailerOf } from './mail';

/** A mail server that offers no encryption, or from whose offer somebody on the way has struck it out. */
async function openMailServer() {
  const heard: string[] = [];
  const server = createServer((socket) => {
    // A client that breaks off may reset the connection, and an 'error' event without a listener
    // would end the test process.
    socket.on('error', () => {});
    socket.write('220 mail.example\r\n');
    createInterface(socket).on('line', (line) => {
      heard.push(line);
      const [word] = line.split(' ');
      if (word === 'EHLO') socket.write('250-mail.example\r\n250 AUTH PLAIN\r\n');
      else if (word === 'STARTTLS') socket.write('502 No\r\n');
      else if (word === 'DATA') socket.write('354 Go on\r\n');
      else if (['AUTH', 'MAIL', 'RCPT', '.'].includes(word!)) socket.write('250 Yes\r\n');
    });
  });
  // Port 0 lets the system pick a free one, which is read back below.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  onTestFinished(() => void server.close());
  return { heard, host: `127.0.0.1:${(server.address() as AddressInfo).port}` };
}

it('gives a password, and the codes that follow it, to nobody without encryption', async () => {
  const errors = vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => errors.mockRestore());
  const { heard, host } = await openMailServer();
  const mail = { to: 'awa@example.org', subject: 'Code', text: '123456' };
  const send = (server: string) => mailerOf({ server, from: 'game@example.org' })!(mail);

  await expect(send(`smtp://game:secret@${host}`)).rejects.toThrow();
  expect(heard.filter((line) => /AUTH|MAIL|123456/.test(line))).toEqual([]);
  // A relay in the own house asks for no password.
  await send(`smtp://${host}`);
  // Lines are kept whole, so the text must have arrived as a line of its own.
  expect(heard).toContain('123456');
});
