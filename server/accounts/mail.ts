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

/** Puts mails into a folder as readable files, for whoever runs the server to hand on. */
export const outbox =
  (folder: string): Mailer =>
  async ({ to, subject, text }) => {
    await mkdir(folder, { recursive: true });
    const file = `${new Date().toISOString().replaceAll(':', '-')}-${randomBytes(3).toString('hex')}.txt`;
    await writeFile(join(folder, file), `À : ${to}\nObjet : ${subject}\n\n${text}\n`, { mode: 0o600 });
  };

const PATIENCE = { connectionTimeout: 5000, greetingTimeout: 5000, socketTimeout: 10_000 };

function smtp(address: string, from: string): Mailer {
  const transport = import('nodemailer').then(({ createTransport }) =>
    createTransport({ url: address, ...PATIENCE }, { from }),
  );
  return async (mail) => void (await (await transport).sendMail(mail));
}

/**
 * How this server sends mails: `KORVANE_MAIL` is an SMTP address, a folder for an outbox, or `off`. Without it
 * the outbox stands in the data folder.
 */
export function mailerOf(settings: NodeJS.ProcessEnv, data: string): Mailer | undefined {
  const { KORVANE_MAIL: target = join(data, 'outbox'), KORVANE_MAIL_FROM: from } = settings;
  if (target === 'off') return undefined;
  if (!/^smtps?:/.test(target)) return outbox(target);
  if (!from) throw new Error('KORVANE_MAIL_FROM must say which address the mails come from.');
  return smtp(target, from);
}
