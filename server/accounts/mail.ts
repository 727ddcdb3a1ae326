import { randomBytes } from 'node:crypto';
import { mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { logError } from '../core/log';

export interface Mail {
  to: string;
  subject: string;
  text: string;
}

/** Sends a mail, or fails. */
export type Mailer = (mail: Mail) => Promise<void>;

/** An outbox, or the SMTP address of a server and who sends. */
export type MailSettings = { folder: string } | { server: string; from: string };

/** Puts mails into a folder as readable files, for whoever runs the server to hand on. */
export const outbox =
  (folder: string): Mailer =>
  async ({ to, subject, text }) => {
    await mkdir(folder, { recursive: true });
    const file = `${new Date().toISOString().replaceAll(':', '-')}-${randomBytes(3).toString('hex')}.txt`;
    await writeFile(join(folder, file), `À : ${to}\nObjet : ${subject}\n\n${text}\n`, { mode: 0o600 });
  };

/** Whoever waits for the mail must hear in time that nobody answers; a server that does may take longer. */
const PATIENCE = {
  dnsTimeout: 3000,
  connectionTimeout: 3000,
  greetingTimeout: 10_000,
  socketTimeout: 10_000,
};

function smtp(server: string, from: string): Mailer {
  // Somebody on the way can strike out the other side's offer to encrypt: no password goes out without it.
  const requireTLS = !!new URL(server).password;
  const transport = import('nodemailer').then(({ createTransport }) =>
    createTransport({ url: server, requireTLS, ...PATIENCE }, { from }),
  );
  // Whoever starts the game server learns of a wrong password before the first player does.
  transport
    .then((opened) => opened.verify())
    .catch((error: Error) => logError(`The mail server sends nothing for us: ${error.message}`));
  return async (mail) => void (await (await transport).sendMail(mail));
}

/** How this server sends mails, if it does. */
export const mailerOf = (settings?: MailSettings): Mailer | undefined =>
  settings && ('folder' in settings ? outbox(settings.folder) : smtp(settings.server, settings.from));
