/*
 * Draws the updates page from the shared updates object: the installed version, the progress of an
 * update, the fitting button, release notices and test versions. Importing it starts the update
 * machinery, so the buttons have handlers before the first drawing. The page keeps no copy of the
 * status; a refresh draws it anew. An Android update takes precedence over one of the interface in
 * both the status line and the actions.
 */
import { INTERFACE_VERSION } from '../../../shared/version';
import { native } from '../../core/native';
import { header, html, icon, type Markup } from '../../kit';
import { disclosure } from '../../kit/disclosure';
import { apkProgress, progressBar, updateButton } from './apk-view';
import { packageLink, releaseNoticeSection } from './release-notices';
import { releaseTestingScreen } from './release-testing';
import { canApplyUpdate, isPlaying } from './safe-moment';
import { startUpdates } from './start';
import { isApkActive, learnNativeVersion, refreshUpdates, showsApk, updates } from './status';
import '../service.css';
import './updates.css';

// Whoever comes straight to this page may press before the rest of the application has started.
startUpdates();

const LABELS: Record<string, string> = {
  current: 'Votre application est à jour.',
  checking: 'Recherche de mises à jour…',
  downloading: 'Téléchargement de la mise à jour…',
  ready: 'Une mise à jour est prête.',
  offline: 'Vérification momentanément indisponible.',
  'native-required': 'Une nouvelle version Android est nécessaire.',
};

const EXPLANATION = native
  ? 'Les mises à jour de l’interface s’appliquent après la partie. Pour une nouvelle version Android, le téléchargement se fait dans l’application et Android peut demander votre confirmation.'
  : 'Le jeu vérifie les nouvelles versions. L’application attend un moment sûr après la partie avant de les appliquer.';

/** Which version plays here, whether there is a newer one, and what that would bring. */
export function updatesScreen(): Markup {
  // Asked before installed() reads it, so the version can appear in this same drawing. An answer
  // that doesn't look like a version isn't stored, and the next drawing asks again.
  if (native && !updates.nativeVersion) learnNativeVersion();
  const { state = '' } = updates.status;
  // The release notice gets no controls while an Android update is shown or an interface update is
  // ready.
  const controls = !showsApk() && state !== 'ready';
  const summary = releaseNoticeSection({ controls });
  // With the state downloading and no Android update shown, the page has the progress bar and a
  // check button that can't be pressed.
  return html`<div class="updates">${header('Mises à jour', 'Votre version et les nouveautés de Korvane.')}
<div class="screen-grid"><div class="stack"><section class="panel stitched stack">${installed()}<p class="update-state" role="status">${stateLine(summary !== undefined)}</p>${apkProgress()}${
    state === 'downloading' && progressBar('Téléchargement', updates.status.progress)
  }${state === 'native-required' && !isApkActive() && newApplication()}${!showsApk() && actions()}<p class="notice">${icon('shield')}Votre profil, vos objets et vos réglages sont conservés.</p></section>${
    summary && html`<section aria-label="Nouvelle version">${summary}</section>`
  }${releaseTestingScreen()}</div>
<aside class="rows">${disclosure(
    'updates-explained',
    'Comment se passe la mise à jour ?',
    undefined,
    html`<p>${EXPLANATION}</p>`,
  )}</aside></div></div>`;
}

function installed(): Markup {
  const { nativeVersion } = updates;
  const version = native ? nativeVersion || 'Android' : INTERFACE_VERSION;
  // A browser page carries its own version; the Android one is unknown until the shell has given a
  // usable answer.
  const isKnown = !native || nativeVersion;
  return html`<div class="installed-version">${icon('download', 'paper-icon')}<div><h2>Korvane ${version}</h2><p>${
    native ? 'Application Android' : 'Application web'
  } · ${isKnown ? 'Version installée' : 'Version installée non déterminée'}</p>${
    native &&
    nativeVersion !== INTERFACE_VERSION &&
    html`<small class="muted">Interface ${INTERFACE_VERSION} · Mise à jour à distance</small>`
  }</div></div>`;
}

function stateLine(hasNews: boolean): string {
  if (showsApk()) return 'Mise à jour Android';
  const { state = 'current' } = updates.status;
  // The status can still be current when a release notice exists; saying that all is up to date
  // would then contradict the notice below it.
  if (state === 'current' && hasNews) return 'Une nouvelle version est disponible.';
  // A state without a label of its own reads as up to date.
  return LABELS[state] ?? LABELS.current!;
}

/**
 * The button downloads inside the application and needs a shell that supports it; everywhere else
 * a link to the package takes its place.
 */
const newApplication = () =>
  native && updates.apkSupported
    ? updateButton('download-apk', 'Mettre à jour Android')
    : packageLink('Mettre à jour Android', html`class="btn primary"`);

/** The new version couldn't be installed when the page was drawn. */
const isHeldBack = () => document.querySelector('[data-update-action="apply"]:disabled') !== null;
// The end of a game or a conversation doesn't redraw this page by itself here, so a disabled
// install button is looked at every second. Once redrawn as enabled, it no longer matches and the
// refreshes stop. On other pages the selector finds nothing.
setInterval(() => isHeldBack() && canApplyUpdate() && refreshUpdates(), 1000);

function actions(): Markup {
  const { state = '' } = updates.status;
  if (state === 'ready') {
    // Asked once, so that the button and the notice below agree. The notice is left out during a
    // game, which the sentence above already covers.
    const isFree = canApplyUpdate();
    return html`<p>La mise à jour s’appliquera après votre partie.</p>${updateButton('apply', 'Installer maintenant', 'primary', !isFree)}${
      !isFree &&
      !isPlaying() &&
      html`<p class="notice">${icon('info')}Terminez d’abord ce que vous avez commencé, par exemple votre conversation vocale.</p>`
    }`;
  }
  const isUnderWay = ['checking', 'downloading'].includes(state);
  return updateButton('check', html`${icon('refresh')}Vérifier les mises à jour`, '', isUnderWay);
}
