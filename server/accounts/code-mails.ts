import { Refusal } from '../core/http';
import { logError } from '../core/log';
import type { Timers } from '../core/timers';
import type { Asker, Codes, Pause, Purpose } from './codes';
import type { Mailer } from './mail';
import type { Account } from './records';

const MAILS: Record<Purpose, [subject: string, reason: string]> = {
  verify: ['Confirmez votre adresse', 'Ce code confirme l’adresse de votre compte Korvane.'],
  change: [
    'Confirmez votre nouvelle adresse',
    'Ce code confirme la nouvelle adresse de votre compte Korvane.',
  ],
  reset: [
    'Votre nouveau mot de passe',
    'Ce code permet de choisir un nouveau mot de passe sur l’appareil où vous l’avez demandé.',
  ],
};

/** A mail that nobody sees fail is tried again; a person who waits for it has given up after that. */
const PAUSES = [5000, 20_000, 60_000];
/** Nobody waits longer for a slow mail server: the mail counts as sent then. */
const PATIENCE = 5000;

export interface CodeMails {
  /** Sends a code to somebody who waits for it. */
  send(account: Account, purpose: 'verify' | 'change', to: string, asker: Asker): Promise<Pause>;
  /** Sends the code for a new password. Answers at once and alike, whether or not `find` then finds an account. */
  sendUnseen(find: () => Account | undefined, to: string, asker: Asker): Pause;
}

export function createCodeMails(codes: Codes, timers: Pick<Timers, 'after'>, mail?: Mailer): CodeMails {
  const requireMail = () => {
    if (!mail) throw new Refusal(503, 'L’envoi des e-mails n’est pas encore activé.');
    return mail;
  };

  // Nothing that a player has written stands in it: anybody may have a code sent to an address of somebody else's.
  const write = ({ playerId }: Account, purpose: Purpose, to: string, device?: string) => {
    const [code, second] = codes
      .issue(playerId, purpose, to, device)
      .map((digits) => `${digits.slice(0, 3)} ${digits.slice(3)}`);
    const [subject, reason] = MAILS[purpose];
    const text = `Bonjour,

Votre code : ${code}

${reason} Il est valable 10 minutes. Si vous n’avez rien demandé, ignorez ce message : rien ne change.

Si le code est refusé, saisissez juste après ce second code : ${second}`;
    return { to, subject: `${subject} · Korvane`, text };
  };

  const insist = async (sending: Promise<void>, again: () => Promise<void>, pauses = PAUSES) => {
    try {
      await sending;
    } catch (error) {
      noteFailure(error as Error);
      const [pause, ...others] = pauses;
      if (pause) timers.after(pause, () => void insist(again(), again, others));
    }
  };

  /** Whether it has been sent by then; fails when it has failed by then. */
  const inTime = async (sending: Promise<void>) => {
    let callOff = () => {};
    const late = new Promise<false>((resolve) => {
      callOff = timers.after(PATIENCE, () => resolve(false));
    });
    return Promise.race([sending.then(() => true), late]).finally(callOff);
  };

  return {
    send: async (account, purpose, to, asker) => {
      const send = requireMail();
      const pause = codes.claimSending(purpose, to, asker);
      const mail = write(account, purpose, to);
      const sending = send(mail);
      try {
        if (!(await inTime(sending))) void insist(sending, () => send(mail));
      } catch (error) {
        noteFailure(error as Error);
        codes.excuseSending(purpose, to, asker.key);
        throw new Refusal(503, 'L’e-mail n’a pas pu être envoyé. Réessayez dans un moment.');
      }
      return pause;
    },
    sendUnseen: (find, to, asker) => {
      const send = requireMail();
      const pause = codes.claimSending('reset', to, asker);
      const attempt = async () => {
        const account = find();
        if (account) await send(write(account, 'reset', account.email, asker.device));
      };
      setImmediate(() => void insist(attempt(), attempt));
      return pause;
    },
  };
}

/** Only what went wrong: the mail itself holds a code. */
const noteFailure = ({ message }: Error) => logError(`A mail could not be sent: ${message}`);
