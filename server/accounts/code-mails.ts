import { Refusal } from '../core/http';
import { logError } from '../core/log';
import type { Timers } from '../core/timers';
import type { Codes, Purpose } from './codes';
import type { Mailer } from './mail';
import type { Profiles } from './profiles';
import type { Account } from './records';

const MAILS: Record<Purpose, [subject: string, reason: string]> = {
  verify: ['Confirmez votre adresse', 'Ce code confirme l’adresse de votre compte Korvane.'],
  change: [
    'Confirmez votre nouvelle adresse',
    'Ce code confirme la nouvelle adresse de votre compte Korvane.',
  ],
  reset: [
    'Votre nouveau mot de passe',
    'Ce code permet de choisir un nouveau mot de passe pour votre compte Korvane.',
  ],
};

/** A mail that nobody sees fail is tried again; a person who waits for it has given up after that. */
const PAUSES = [5000, 20_000, 60_000];

export interface CodeMails {
  /** Sends a code to somebody who waits for it. */
  send(account: Account, purpose: Purpose, to: string): Promise<ReturnType<Codes['claimSending']>>;
  /** Answers at once and alike, whether or not `find` then finds an account to send the code to. */
  sendUnseen(
    find: () => Account | undefined,
    purpose: Purpose,
    to: string,
  ): ReturnType<Codes['claimSending']>;
}

export function createCodeMails(
  codes: Codes,
  { personOf }: Profiles,
  timers: Pick<Timers, 'after'>,
  mail?: Mailer,
): CodeMails {
  const requireMail = () => {
    if (!mail) throw new Refusal(503, 'L’envoi des e-mails n’est pas encore activé.');
    return mail;
  };

  const write = ({ playerId }: Account, purpose: Purpose, to: string) => {
    const code = codes.issue(playerId, purpose, to);
    const [subject, reason] = MAILS[purpose];
    const text = `Bonjour ${personOf(playerId).name},

Votre code : ${code.slice(0, 3)} ${code.slice(3)}

${reason} Il est valable 10 minutes. Si vous n’avez rien demandé, ignorez ce message : rien ne change.`;
    return { to, subject: `${subject} · Korvane`, text };
  };

  return {
    send: async (account, purpose, to) => {
      const send = requireMail();
      const pause = codes.claimSending(purpose, to);
      await send(write(account, purpose, to)).catch((error) => {
        noteFailure(error);
        throw new Refusal(503, 'L’e-mail n’a pas pu être envoyé. Réessayez dans un moment.');
      });
      return pause;
    },
    sendUnseen: (find, purpose, to) => {
      const send = requireMail();
      const pause = codes.claimSending(purpose, to);
      const sendLater = async (pauses: number[]) => {
        try {
          const account = find();
          if (account) await send(write(account, purpose, account.email));
        } catch (error) {
          noteFailure(error as Error);
          const [pause, ...others] = pauses;
          if (pause) timers.after(pause, () => void sendLater(others));
        }
      };
      setImmediate(() => void sendLater(PAUSES));
      return pause;
    },
  };
}

/** Only what went wrong: the mail itself holds a code. */
const noteFailure = ({ message }: Error) => logError(`A mail could not be sent: ${message}`);
