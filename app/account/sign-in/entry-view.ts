import type { Session } from '../../../shared/protocol/session';
import { html, icon, type Markup } from '../../kit';
import { checkedField, codeField, passwordField } from './fields';
import { resendButton } from './resend';

export type EntryMode = 'login' | 'register' | 'forgot' | 'reset' | 'verify' | 'security';

export interface EntryOptions {
  mode?: EntryMode;
  account?: Session;
  profileName?: string;
  guestEnded?: boolean;
  /** The player may still look for an account of the former server. */
  migration?: boolean;
  legacy?: boolean;
  verifyIntent?: boolean;
  /** The address to confirm is the new one. */
  pending?: boolean;
  recoveryEmail?: string;
  flowNotice?: string;
  resendAt?: number;
}

type Entry = Required<Omit<EntryOptions, 'account'>> & { account?: Session; active: boolean };

const TITLES: Record<EntryMode, string> = {
  login: 'Retrouvez votre compte',
  register: 'Créez votre compte',
  forgot: 'Mot de passe oublié',
  reset: 'Nouveau mot de passe',
  verify: 'Vérifier mon e-mail',
  security: 'Sécurité du compte',
};

/** Modes come from links and from saved history: one that nobody knows is an ordinary sign-in. */
export function entryMode(name = 'login'): EntryMode {
  if (name === 'resend') return 'verify';
  return Object.hasOwn(TITLES, name) ? (name as EntryMode) : 'login';
}

const SUBMIT: Record<EntryMode, [symbol: string, label: string]> = {
  login: ['user', 'Se connecter'],
  register: ['user', 'Créer mon compte'],
  forgot: ['send', 'Recevoir le code'],
  reset: ['lock', 'Enregistrer mon nouveau mot de passe'],
  verify: ['check', 'Vérifier mon adresse'],
  security: ['shield', 'Valider la modification'],
};

const to = (mode: EntryMode, label: string, face = 'link') =>
  html`<button type="button" class="btn ${face}" data-account-mode="${mode}">${label}</button>`;

/** Everything that somebody without a usable account can do about one, and what has a form of its own in an account. */
export function accountEntryView(options: EntryOptions = {}): Markup {
  const { account } = options;
  const entry: Entry = {
    profileName: '',
    guestEnded: false,
    migration: false,
    legacy: false,
    verifyIntent: false,
    pending: false,
    recoveryEmail: '',
    flowNotice: '',
    resendAt: 0,
    ...options,
    mode: entryMode(options.mode),
    active: account !== undefined && !account.expired,
  };
  const { mode, active, migration, legacy, flowNotice, guestEnded } = entry;
  return html`<div class="account-entry" data-mode="${mode}">${welcome()}<div class="stack">
<nav class="account-tabs" aria-label="Accès au compte">${tab('login', active ? 'Mon compte' : 'Connexion', mode)}${
    !active && tab('register', 'Inscription', mode)
  }</nav>
<div><h1>${TITLES[mode]}</h1>${introduction(entry)}</div>
${
  legacy &&
  html`<p class="notice account-legacy-link">${icon('info')}Cet ancien lien ne permet plus de confirmer une adresse ou de changer un mot de passe. Demandez un nouveau code à 6 chiffres.</p>`
}${flowNotice && html`<p class="notice good" role="status">${icon('check')}${flowNotice}</p>`}${
  migration &&
  mode === 'login' &&
  html`<p class="muted">Vous aviez un compte sur l’ancien serveur ? Une nouvelle inscription est nécessaire. ${to('register', 'Créer mon nouveau compte')}</p>`
}${(guestEnded || account?.expired) && ended(guestEnded)}
${body(entry)}
<div class="cluster account-links">${links(entry)}</div>
<p class="muted account-note">Les mots de passe et les codes ne sont pas conservés sur cet appareil.</p></div></div>`;
}

const welcome = () =>
  html`<section class="account-welcome"><div class="scene"><img src="assets/card-mascot.webp" alt="Pimlo" width="200" height="236"><h2>Votre place vous attend.</h2><p>Retrouvez votre profil et votre univers sur vos appareils.</p></div>
<button type="button" class="btn wide" data-route="setup">${icon('offline')}Continuer à jouer hors ligne</button><small>Votre partie locale reste disponible sans compte et sans Internet.</small></section>`;

const tab = (mode: EntryMode, label: string, current: EntryMode) =>
  html`<button type="button" data-account-mode="${mode}" aria-pressed="${String(mode === current)}">${label}</button>`;

/** A session that the server has ended: the way back into it, and the way out of it. */
const ended = (guest: boolean) =>
  html`<div class="stack account-ended"><p class="notice">${icon('info')}${
    guest
      ? 'Cette session invitée a été déconnectée.'
      : 'Reconnectez-vous pour reprendre votre compte. Vos changements restent sur cet appareil.'
  }</p><button type="button" class="btn" data-account-action="logout">Continuer avec un nouveau profil invité</button></div>`;

function introduction({ mode, active, pending, account, verifyIntent }: Entry): Markup | undefined {
  const details = account?.details;
  const address = pending ? details?.pendingEmail : details?.email;
  const confirms = address
    ? html`Vous confirmez l’adresse du compte connecté : <b>${address}</b>`
    : 'Vous confirmez l’adresse du compte connecté.';
  const texts: Partial<Record<EntryMode, string | Markup | false>> = {
    forgot: 'Recevez un code à 6 chiffres pour choisir un nouveau mot de passe.',
    reset: 'Indiquez l’adresse du compte, le code reçu et votre nouveau mot de passe.',
    verify: active
      ? confirms
      : 'Connectez-vous au compte dont vous souhaitez confirmer l’adresse. Ouvrir ce lien ne confirme aucune adresse.',
    login:
      verifyIntent && 'Connectez-vous au compte à vérifier. Vous saisirez ensuite le code reçu par e-mail.',
  };
  return texts[mode] ? html`<p class="muted">${texts[mode]}</p>` : undefined;
}

function body(entry: Entry): Markup {
  const { mode, active, pending, account } = entry;
  if (mode === 'verify' && !active)
    return html`<div class="panel stitched stack"><button type="button" class="btn primary big wide" data-account-verify-login>Se connecter pour vérifier mon e-mail</button><p class="muted">Utilisez le compte auquel le code a été envoyé. Le code vous sera demandé après la connexion.</p></div>`;
  if (mode === 'verify' && !pending && account?.details?.emailVerified)
    return html`<p class="notice good" role="status">${icon('check')}L’adresse de ce compte est déjà vérifiée.</p><div>${to('login', 'Revenir à mon compte', '')}</div>`;
  const [symbol, label] = SUBMIT[mode];
  return html`<form id="account-form" class="panel stitched stack" data-account-kind="${mode}"${
    mode === 'verify' && html` data-verify-pending="${String(pending)}"`
  }>${FIELDS[mode](entry)}<p class="notice account-form-result" role="status" aria-live="polite"></p><button class="btn primary big wide">${icon(symbol)}${label}</button></form>`;
}

const recoveryAddress = ({ recoveryEmail }: Entry) =>
  html`<label class="field"><span>Adresse e-mail du compte</span><input name="email" type="email" autocomplete="email" required maxlength="254" value="${recoveryEmail}" data-recovery-email></label>`;

const FIELDS: Record<EntryMode, (entry: Entry) => Markup> = {
  login: () =>
    html`<label class="field"><span>Adresse e-mail</span><input name="identifier" autocomplete="username" autocapitalize="off" spellcheck="false" required maxlength="254"><small>Votre ancien identifiant de connexion reste accepté.</small></label>${passwordField(
      'password',
      'Mot de passe',
      { current: true },
    )}<div>${to('forgot', 'Mot de passe oublié ?')}</div>`,
  register: ({ profileName }) =>
    html`${checkedField(
      'name',
      'Pseudonyme public',
      html`value="${profileName}" autocomplete="nickname" minlength="2" maxlength="24"`,
    )}${checkedField('email', 'Adresse e-mail', html`type="email" autocomplete="email" maxlength="254"`)}${passwordField(
      'password',
      'Mot de passe',
    )}${passwordField('confirmation', 'Confirmer le mot de passe')}
<div class="account-consent"><input id="account-consent" name="consent" type="checkbox" required aria-labelledby="account-consent-text"><p id="account-consent-text"><label for="account-consent">J’ai consulté les</label> ${legal(
      'terms',
      'conditions d’utilisation',
    )} et la ${legal('privacy', 'confidentialité')}.</p></div><small>Votre profil invité sur ce serveur et ses droits seront conservés.</small>`,
  forgot: recoveryAddress,
  reset: (entry) =>
    html`${recoveryAddress(entry)}${codeField()}${passwordField('password', 'Nouveau mot de passe')}${passwordField(
      'confirmation',
      'Confirmer le mot de passe',
    )}<div>${resendButton({ action: 'reset-code', at: entry.resendAt, label: 'Recevoir un nouveau code' })}</div>`,
  verify: ({ account, pending, resendAt }) => {
    const { pendingEmail, emailVerified, mailConfigured } = account!.details ?? {};
    return html`${pendingEmail && purposes(pending, !emailVerified)}${codeField()}<p class="muted">Ce code confirme uniquement le compte connecté. Pour un autre compte, déconnectez-vous d’abord.</p><div>${resendButton(
      { action: pending ? 'resend-pending' : 'resend', at: resendAt, unavailable: !mailConfigured },
    )}</div><div><button type="button" class="btn link" data-account-action="logout">Changer de compte</button></div>`;
  },
  security: () =>
    html`${passwordField('password', 'Mot de passe actuel', { current: true })}${passwordField(
      'newPassword',
      'Nouveau mot de passe (facultatif)',
      { required: false },
    )}<label class="field"><span>Nouvelle adresse e-mail (facultatif)</span><input name="email" type="email" autocomplete="email" maxlength="254"></label><small>Modifiez une seule information à la fois. La nouvelle adresse remplacera l’ancienne après saisie de son code de confirmation.</small>`,
};

const purposes = (pending: boolean, both: boolean) =>
  html`<div class="cluster filters" role="group" aria-label="Adresse à confirmer">${
    both && purpose('current', 'Adresse actuelle', !pending)
  }${purpose('pending', 'Nouvelle adresse', pending)}</div>`;

const purpose = (value: string, label: string, pressed: boolean) =>
  html`<button type="button" class="btn small" data-verify-purpose="${value}" aria-pressed="${String(pressed)}">${label}</button>`;

const legal = (document: string, label: string) =>
  html`<button type="button" class="btn link" data-legal="${document}">${label}</button>`;

function links({ mode, active }: Entry): Markup | undefined {
  const back = to('login', active ? 'Revenir à mon compte' : 'Revenir à la connexion');
  if (mode === 'forgot')
    return html`${to('reset', 'J’ai déjà un code')}${to('login', 'Revenir à la connexion')}`;
  if (mode === 'reset')
    return html`${to('forgot', 'Demander un code')}${to('login', 'Revenir à la connexion')}`;
  return mode === 'login' || (mode === 'verify' && !active) ? undefined : back;
}
