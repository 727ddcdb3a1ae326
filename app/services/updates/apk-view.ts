/*
 * Renders the state of the Android update from `updates.apk`: a heading, the progress, the shell's
 * message and at most one button. `isResumable` decides both whether `action` offers the
 * installation and whether the player is told to leave the table first. The buttons do nothing
 * here themselves; they only carry an action name in `data-update-action`. Nothing is kept between
 * renders, so a change shows up only after a redraw.
 */
import type { Content } from '../../../shared/markup';
import { html, icon, type Markup } from '../../kit';
import { disclosure } from '../../kit/disclosure';
import { packageLink } from './release-notices';
import { canApplyApkUpdate } from './safe-moment';
import { showsApk, updates } from './status';

const HEADINGS: Record<string, string> = {
  checking: 'Vérification de la mise à jour Android…',
  downloading: 'Téléchargement dans Korvane…',
  ready: 'Téléchargement terminé. Prêt à installer.',
  waiting: 'Installation en attente.',
  permission: 'Autorisation Android à confirmer.',
  installing: 'Installation dans Android…',
  'confirm-install': 'Confirmez l’installation dans Android.',
  confirming: 'Confirmation Android en cours.',
  cancelled: 'Installation en attente.',
  'permission-denied': 'Autorisez l’installation dans Android.',
  error: 'La mise à jour a été interrompue.',
};

/** What the button says that installs the downloaded file. */
const INSTALL: Record<string, string> = {
  ready: 'Installer maintenant',
  waiting: 'Reprendre l’installation',
  'confirm-install': 'Confirmer dans Android',
  cancelled: 'Reprendre l’installation',
  'permission-denied': 'Autoriser et installer',
  permission: 'Autoriser et installer',
};

/**
 * An empty `face` leaves the plain button style, as the status check uses it.
 */
export const updateButton = (action: string, text: Content, face = 'primary', disabled = false): Markup =>
  html`<button type="button" class="btn ${face}" data-update-action="${action}"${disabled && html` disabled`}>${text}</button>`;

/**
 * The scale runs from 0 to 100, the same number that is printed beside the bar as a percentage.
 */
export const progressBar = (label: string, progress = 0): Markup =>
  html`<progress max="100" value="${progress}" aria-label="${label}"></progress>`;

/**
 * The states with an install label count whatever `canInstall` says; an error counts only if the
 * shell states that the file can be installed. `Object.hasOwn` keeps inherited names such as
 * `toString` from passing as states.
 */
function isResumable(): boolean {
  const { state = '', canInstall } = updates.apk;
  return Object.hasOwn(INSTALL, state) || (state === 'error' && canInstall === true);
}

function action(): Markup | undefined {
  const { state = '', canInstall, recoveryRequired } = updates.apk;
  if (isResumable()) {
    // State `ready` with `canInstall` false lands here: the file is there but unusable, so it is
    // fetched again. An `error` with `canInstall` true goes on to the install button and, having
    // no label of its own, takes the fallback text.
    if (canInstall === false) return updateButton('recover-apk', 'Récupérer le fichier de mise à jour');
    return updateButton(
      'install-apk',
      INSTALL[state] ?? 'Reprendre l’installation',
      'primary',
      !canApplyApkUpdate(),
    );
  }
  // Only states that can't be resumed get this far. While checking or downloading there is nothing
  // to press, so those fall through to `undefined`, as does a state unknown here.
  switch (state) {
    case 'error':
      // `installApk` sets `recoveryRequired` when the shell says that the file isn't ready; other
      // failures offer a new download.
      return recoveryRequired
        ? updateButton('recover-apk', 'Vérifier le fichier et reprendre')
        : updateButton('download-apk', 'Réessayer le téléchargement');
    case 'installing':
    case 'confirming':
      return updateButton('check-apk', 'Vérifier l’installation', '', updates.isAskingStatus);
  }
  return undefined;
}

/** How the new Android application is getting on, and the one thing to do about it. */
export function apkProgress(): Markup | undefined {
  if (!showsApk()) return undefined;
  const { state = '', progress = 0, message } = updates.apk;
  // The manual way is left out while the file is being fetched.
  const isFetching = ['checking', 'downloading'].includes(state);
  return html`<div class="stack" role="status"><h3>${HEADINGS[state] ?? 'Mise à jour Android'}</h3>${
    state === 'downloading' &&
    html`<div class="update-progress">${progressBar('Téléchargement de l’application Android', progress)}<span>${progress} %</span></div>`
  }${message && html`<p>${message}</p>`}${action()}${
    isResumable() &&
    !canApplyApkUpdate() &&
    html`<p class="notice">${icon('info')}Quittez la table et fermez les fenêtres ouvertes pour installer la mise à jour.</p>`
  }<small class="muted">Android peut demander une autorisation et une confirmation. Le téléchargement seul ne termine pas l’installation.</small></div>${
    !isFetching &&
    disclosure(
      'apk-by-hand',
      'Si l’installation ne s’ouvre pas',
      undefined,
      html`<p>Vous pouvez télécharger le fichier officiel dans le navigateur, l’ouvrir puis confirmer « Mettre à jour ». Gardez l’application installée pour conserver vos données.</p>${packageLink('Téléchargement manuel officiel')}`,
    )
  }`;
}
