import type { Context } from 'hono';
import type { AccountDetails, Session } from '../../shared/protocol/session';
import { type Env, Refusal } from '../core/http';
import type { Services } from '../services';
import type { CodeMails } from './code-mails';
import type { Codes } from './codes';
import type { Guard } from './guard';
import type { KnownDevices } from './known-devices';
import type { Account } from './records';

/** What the endpoints of the accounts are handed. */
export interface AccountServices extends Services {
  codes: Codes;
  mails: CodeMails;
  devices: KnownDevices;
  guard: Guard;
}

/** The account that asks; guests have none. */
export function accountOf(c: Context<Env>, { sessions }: Pick<Services, 'sessions'>): Account {
  const account = sessions.accountOf(c.get('playerId'));
  if (!account) throw new Refusal(403, 'Connectez-vous à votre compte.');
  return account;
}

/** What a player sees of the own account. */
export function detailsOf(account: Account, { codes, mail }: AccountServices): AccountDetails {
  const { playerId, username, email, emailVerified, pendingEmail } = account;
  return {
    email,
    emailVerified,
    pendingEmail: pendingEmail ?? '',
    mailConfigured: !!mail,
    username,
    verificationChallenge: { resendAt: codes.resendAt('verify', email, playerId) },
    emailChangeChallenge: { resendAt: codes.resendAt('change', pendingEmail ?? '', playerId) },
    verificationRequired: !!mail && !emailVerified,
  };
}

/** What a page needs that has just got this session of an account. */
export function signedIn(c: Context<Env>, services: AccountServices, session: Session) {
  const { devices, profiles, sessions } = services;
  devices.note(c, session.id);
  return {
    ...session,
    name: profiles.personOf(session.id).name,
    details: detailsOf(sessions.accountOf(session.id)!, services),
  };
}
