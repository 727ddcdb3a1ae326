/*
 * Builds the account page as markup from the session's details, the shared state and what this
 * device holds of the account's saved data. managerView puts the page together and lets the state
 * of the address decide which notices it asks for; both notices end in the buttons of
 * verifyActions. No click is handled here: buttons name what they want in data attributes, and the
 * deletion form carries an id.
 */
import type { AccountDetails, Session } from '../../../shared/protocol/session';
import { state } from '../../core/state';
import { header, html, icon, listRow, type Markup, pill } from '../../kit';
import { disclosure } from '../../kit/disclosure';
import { ownCloud } from '../sync/account-state';
import { accountBackup } from '../sync/backups';
import { cloudSummary } from '../sync/summary';
import { resendTime } from './codes';
import { passwordField } from './fields';
import { resendButton } from './resend';

/** The page of somebody who is signed in: the account, what it keeps, and the ways out. */
export function managerView({ details = {} }: Session): Markup {
  // A session without details leaves all four undefined: neither pill nor notice is built, while
  // the name still comes from the profile. An unverified address and a pending one are
  // independent, so both notices can stand on the page together.
  const { email, emailVerified, pendingEmail, username } = details;
  // The row that restores a copy depends on accountBackup, which looks in localStorage for this
  // account on this server each time the page is built.
  return html`${header('Mon compte')}<div class="account-manager">
<section class="panel stitched stack"><div class="account-identity"><h2>${state.profile.name}</h2><p>${email}</p>${
    emailVerified
      ? pill('Adresse vérifiée', 'good', 'check')
      : email && pill('Adresse à vérifier', 'warn', 'info')
  }</div>
${email && !emailVerified && verificationNotice(details)}${pendingEmail && pendingNotice(details)}
<div class="cluster"><button type="button" class="btn" data-account-mode="security">${icon('shield')}Sécurité du compte</button>${action(
    'logout',
    'Se déconnecter',
  )}</div></section>
<section class="stack"><h2>Ma sauvegarde</h2><p role="status" data-cloud-status>${cloudSummary()}</p>${choices()}
<p class="muted">Profil, photo, univers, ambiances, configurations de règles et préférences. Vos parties et résultats hors ligne restent sur cet appareil.</p>
<div class="cluster"><button type="button" class="btn" data-account-action="sync">${icon('refresh')}Synchroniser</button><button type="button" class="btn" data-route="profile">${icon('user')}Mon profil</button></div></section>
<div class="rows">${row('export', 'download', 'Exporter mon profil et mes préférences')}${row(
    'logout-all',
    'monitor',
    'Déconnecter tous mes appareils',
  )}${accountBackup() && row('restore-backup', 'refresh', 'Restaurer ma copie locale précédente')}${disclosure(
    'account-username',
    'Informations de connexion',
    undefined,
    html`<p>Connectez-vous avec votre adresse e-mail et votre mot de passe. Votre identifiant attribué par le serveur : <code class="selectable">${username}</code>.</p>`,
  )}${disclosure('account-delete', 'Supprimer mon compte', undefined, deletion())}</div></div>`;
}

const action = (name: string, label: string) =>
  html`<button type="button" class="btn link" data-account-action="${name}">${label}</button>`;

const row = (name: string, symbol: string, label: string) =>
  listRow(label, html`data-account-action="${name}"`, { icon: symbol, end: 'arrow' });

/**
 * A missing mailConfigured counts as no mail: the text then says that sending isn't active, and
 * verifyActions gets a resend button that is disabled whatever the time.
 */
const verificationNotice = (details: AccountDetails) =>
  html`<div class="account-notice">${
    state.account.accountNotice &&
    html`<p class="notice account-unsent" role="status">${icon('info')}${state.account.accountNotice}</p>`
  }<p><b>Confirmez votre adresse e-mail</b></p><p class="muted">${
    details.mailConfigured
      ? 'Vos amis et les salons seront accessibles après confirmation.'
      : 'L’envoi des e-mails n’est pas encore activé. Vous pouvez utiliser votre compte en attendant.'
  }</p>${verifyActions(details, false)}</div>`;

const pendingNotice = (details: AccountDetails) =>
  html`<div class="account-notice"><p>Nouvelle adresse à confirmer : <b>${details.pendingEmail}</b>. Votre adresse actuelle reste valable jusqu’à confirmation.</p>${verifyActions(details, true)}</div>`;

/**
 * The pending flag sets the action, the time asked of resendTime and the attribute on the code
 * button, and these three must agree on which address is meant. With pending true the action is
 * "resend-pending" and the link to correct the address is left out. If the time lies 12.3 seconds
 * ahead, resendButton rounds up and shows "Renvoyer le code (13 s)", disabled.
 */
const verifyActions = ({ mailConfigured }: AccountDetails, pending: boolean) =>
  html`<div class="cluster">${resendButton({
    action: pending ? 'resend-pending' : 'resend',
    at: resendTime({ purpose: 'verify', pending }),
    unavailable: !mailConfigured,
  })}<button type="button" class="btn link" data-account-mode="verify" data-account-verify-pending="${String(pending)}">Saisir le code reçu</button>${
    !pending &&
    html`<button type="button" class="btn link" data-account-mode="security">Corriger mon adresse</button>`
  }</div>`;

/** Two copies, and the player says which one counts. */
function choices(): Markup | undefined {
  // The open question is known by the remote copy in the record, not by its status. ownCloud
  // ignores a record left by another account, so that one's copy is never offered here.
  if (!ownCloud()?.remote) return undefined;
  return html`<div class="panel stack"><p>Une copie des choix de cet appareil est conservée avant le remplacement. Votre partie hors ligne reste sur cet appareil.</p><div class="cluster"><button type="button" class="btn primary" data-cloud-choice="remote">Utiliser la sauvegarde du compte</button><button type="button" class="btn" data-cloud-choice="local">Garder mes choix de cet appareil</button></div></div>`;
}

/**
 * The browser compares the pattern with the whole value and minds the case, so "supprimer" is
 * refused. An empty value isn't checked against a pattern, which is why the field is also
 * required.
 */
const deletion = () =>
  html`<p>Le profil serveur, les amis et les droits associés seront supprimés. Cette action ne rembourse aucun achat et ne supprime pas votre partie hors ligne.</p><form id="delete-account-form" class="stack">${passwordField(
    'password',
    'Mot de passe actuel',
    { current: true },
  )}<label class="field"><span>Écrivez SUPPRIMER</span><input name="confirm" autocomplete="off" required pattern="SUPPRIMER"></label><p class="notice account-form-result" role="status" aria-live="polite"></p><div><button class="btn danger">Supprimer définitivement mon compte</button></div></form>`;
