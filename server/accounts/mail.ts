import { randomBytes } from 'node:crypto';
import { mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';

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

const PATIENCE = { dnsTimeout: 5000, connectionTimeout: 5000, greetingTimeout: 5000, socketTimeout: 10_000 };

function smtp(server: string, from: string): Mailer {
  const transport = import('nodemailer').then(({ createTransport }) =>
    createTransport({ url: server, ...PATIENCE }, { from }),
  );
  return async (mail) => void (await (await transport).sendMail(mail));
}

/** How this server sends mails, if it does. */
export const mailerOf = (settings?: MailSettings): Mailer | undefined =>
  settings && ('folder' in settings ? outbox(settings.folder) : smtp(settings.server, settings.from));
