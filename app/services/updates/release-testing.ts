/*
 * Fetches the test releases offered to the signed-in account, draws them as a section for the
 * updates page and opens the chosen one. Drawing drives the loading: releaseTestingScreen replaces
 * a list from another server or session, starts load when the list has aged, and draws what it
 * holds meanwhile. When load ends, it asks for a redraw, which shows the result. A press on a
 * release goes through open, which requests an address and has testAddress check it before the
 * page leaves.
 */
import { parseAddress } from '../../../shared/address';
import type { TestRelease } from '../../../shared/protocol/releases';
import { registerControls } from '../../core/actions';
import { api } from '../../core/api';
import { native } from '../../core/native';
import { currentIdentity, currentSession, serverUrl } from '../../core/server';
import { unchanged } from '../../core/stale';
import { state } from '../../core/state';
import { html, icon, type Markup } from '../../kit';
import { moment } from '../../kit/moment';
import { resting } from '../../kit/resting';
import { refreshUpdates } from './status';

const FRESH_FOR = 30_000;

/**
 * The starting time of minus infinity makes the age infinite, so the first drawing of a new list
 * loads at once.
 */
const emptyList = () => ({
  /** Still the same server and session as when the list was asked for. */
  isCurrent: unchanged(() => [state.server, currentSession()?.token]),
  releases: [] as TestRelease[],
  isLoading: false,
  hasFailed: false,
  at: Number.NEGATIVE_INFINITY,
});
let list = emptyList();

async function load(): Promise<void> {
  // Holds on to this list object: if the server or session changes during the request, the late
  // answer lands in the discarded list and causes no redraw.
  const mine = list;
  mine.isLoading = true;
  try {
    const { releases } = await api('/v1/testing/releases');
    mine.releases = releases ?? [];
    mine.hasFailed = false;
  } catch {
    mine.hasFailed = true;
  }
  // The time is set after a failure too. Otherwise the redraw that follows would start another
  // request straight away; now the next try waits until 30 seconds have passed.
  Object.assign(mine, { isLoading: false, at: Date.now() });
  if (mine === list && mine.isCurrent()) refreshUpdates();
}

/** The versions that only this account and a few others may try. */
export function releaseTestingScreen(): Markup | undefined {
  if (!list.isCurrent()) list = emptyList();
  if (!list.isLoading && Date.now() - list.at > FRESH_FOR) void load();
  const { releases, hasFailed } = list;
  // A failed reload leaves the earlier releases in place, so the error text appears just when
  // there is nothing to list.
  if (releases.length === 0) {
    return hasFailed
      ? html`<p class="muted">La liste des tests privés n’a pas pu être chargée.</p>`
      : undefined;
  }
  return html`<section class="stack"><h2>Mes versions de test</h2><p class="muted">Accès réservé à votre compte. Le serveur et vos données restent partagés avec la version publique.</p>${releases.map(
    entry,
  )}<p class="notice error" role="alert" data-release-test-error></p></section>`;
}

const entry = ({ id, version, kind, description, expiresAt }: TestRelease) =>
  html`<div class="release-summary"><h3>${version} · ${
    kind === 'apk' ? 'Android' : 'Interface web'
  }</h3><p class="written">${description}</p>${
    native
      ? html`<p>Ouvrez le jeu web avec ce compte, puis « Mises à jour », pour accéder au fichier de test.</p>`
      : html`<button type="button" class="btn" data-release-test="${id}">${
          kind === 'apk'
            ? html`${icon('download')}Télécharger l’APK de test`
            : html`${icon('eye')}Ouvrir cette interface`
        }</button>`
  }<small class="muted">Disponible jusqu’au ${moment(expiresAt)}</small></div>`;

/** The server names the address; it must be one of its own that holds test versions and nothing else. */
function testAddress(url: string): string {
  const server = serverUrl();
  const address = parseAddress(url, server);
  // The path must start with /release-test/, then exactly 32 lowercase hexadecimal digits and a
  // slash; 31 digits, or the same path on another origin, are refused.
  const isTest = address?.origin === server && /^\/release-test\/[0-9a-f]{32}\//.test(address.pathname);
  if (!isTest) throw new Error('Adresse de test invalide.');
  return address.href;
}

async function open(id: string): Promise<void> {
  // Taken before the request, because the list may be replaced while it runs; the answer must
  // still belong to the server and session of the press.
  const { isCurrent } = list;
  try {
    // A missing function counts as a refusal as well. The check comes before the request, so none
    // is sent during a game.
    if (window.kvCanApplyUpdate?.() !== true) throw new Error('Terminez la partie avant d’ouvrir le test.');
    const { url } = await api('/v1/testing/session', 'POST', { id });
    if (isCurrent() && currentIdentity()) location.assign(testAddress(url));
  } catch (error) {
    // Looked up after the failure, since a redraw may have replaced the element that was there at
    // the press.
    const place = document.querySelector('[data-release-test-error]');
    if (isCurrent() && place) place.textContent = (error as Error).message;
  }
}

registerControls({ releaseTest: (id, control) => resting(control, () => open(id)) });
