/*
 * Runs the first visit of an installation, from the choice of profile through the welcome to the
 * offer of the tutorial. initializeOnboarding works out the phase from the stored marker, the save
 * and the account; setPhase then keeps the module's phase, the shared state, the stored marker and
 * the listeners in step. The buttons carry a name that is looked up in WAYS, and both phases
 * before 'complete' share the route 'welcome'. initializeOnboarding has to run first, because
 * until then phase holds 'complete'.
 */
import { accountSession } from '../../core/account-session';
import { registerControls } from '../../core/actions';
import { savedText } from '../../core/boot';
import { emit, on } from '../../core/events';
import { hub } from '../../core/hub';
import { state } from '../../core/state';
import { mascotAsset } from '../../core/theme';
import { html, icon, type Markup } from '../../kit';
import {
  hasExistingPlayerSave,
  ONBOARDING_KEY,
  type OnboardingChoice,
  type OnboardingOrigin,
  type OnboardingPhase,
  onboardingDecision,
  readOnboarding,
  writeOnboarding,
} from './marker';
import '../scene.css';
import './onboarding.css';

/** A browser that forbids storage fails at the first use; the first run then goes on for this page alone. */
const device = {
  // localStorage is looked up inside each function, so an access that throws does so within the
  // try blocks of readOnboarding and writeOnboarding, not while the module loads.
  getItem: (key: string) => localStorage.getItem(key),
  setItem: (key: string, text: string) => localStorage.setItem(key, text),
};

let phase: OnboardingPhase = 'complete';
let origin: OnboardingOrigin = 'existing';

/**
 * Derives both flags from phase, so they can't disagree. The body attribute holds the text 'true'
 * or 'false'.
 */
function show(): void {
  state.screens.onboardingPending = phase !== 'complete';
  document.body.dataset.onboardingActive = String(state.screens.onboardingPending);
}

/**
 * origin must be set before this call, since it is both published and stored here. A refused write
 * is ignored and the new phase still holds in memory. The event goes out last, when listeners can
 * read the finished state.
 */
function setPhase(next: OnboardingPhase, choice: OnboardingChoice = ''): void {
  phase = next;
  show();
  state.screens.onboardingNewPlayer = origin === 'new';
  writeOnboarding(device, phase, choice, origin);
  emit('korvane-onboarding-state');
}

const goTo = (route: string) => void hub.navigate(route);

/** Decides at start whether this installation still has its first run before it, and where the page opens. */
export function initializeOnboarding(requested = 'home'): string {
  const marker = readOnboarding(device);
  const existing = hasExistingPlayerSave(savedText);
  const authenticated = !!accountSession();
  // The stored origin wins. Somebody who began as new and has signed in since would otherwise
  // count as 'existing' at the next start.
  origin = marker?.origin ?? (existing || authenticated ? 'existing' : 'new');
  setPhase(onboardingDecision({ marker, existing, authenticated }));
  if (phase === 'complete') return requested;
  // In the 'entry' phase a request for the account page is honoured, since signing in is one of
  // the choices there. Any other request made before the end of the first run opens the welcome
  // route.
  return phase === 'entry' && requested === 'account' ? 'account' : 'welcome';
}

/** Each way out of a screen of the first run, by the value of its `data-onboarding`. */
const WAYS = new Map<string, () => void>([
  ...['register', 'login', 'verify'].map((mode) => [mode, () => openAccount(mode)] as const),
  ['guest', () => advance('welcome', 'guest', 'welcome')],
  ['entry', () => goTo('welcome')],
  ['tutorial', () => advance('complete', 'tutorial', 'tutorial')],
  ['later', () => advance('complete', 'later', 'home')],
]);

/** Whoever follows an invitation has found the way to a table; true when that ended the first run. */
export function endFirstRun(): boolean {
  // False leaves everything untouched. On true the marker is complete, but no navigation takes
  // place here.
  if (!state.screens.onboardingPending) return false;
  setPhase('complete', 'later');
  return true;
}

function openAccount(mode: string): void {
  // Set before navigating, so that the account page opens in the requested mode. The phase doesn't
  // change until the sign-in is announced.
  state.account.accountMode = mode;
  goTo('account');
}

/**
 * The phase changes before the navigation because the welcome route picks its content by phase: a
 * guest goes from 'entry' to 'welcome' without leaving that route.
 */
function advance(next: OnboardingPhase, choice: OnboardingChoice, route: string): void {
  setPhase(next, choice);
  goTo(route);
}

export function startOnboarding(): void {
  registerControls({ onboarding: (way) => WAYS.get(way)?.() });
  // A sign-in after the first run must not bring the welcome back, hence the check.
  on('korvane-authenticated', () => {
    if (state.screens.onboardingPending) advance('welcome', 'account', 'welcome');
  });
  // Browsers send this event to the other pages of the same origin, not to the one that wrote.
  // Clearing the whole storage gives a null key, which doesn't match.
  addEventListener('storage', ({ key }) => {
    if (key === ONBOARDING_KEY && state.screens.onboardingPending) followOtherTab();
  });
}

function followOtherTab(): void {
  // The other tab's step from 'entry' to 'welcome' is not followed, just the end. The marker is
  // already stored, so phase is set directly and not through setPhase, which would write it again.
  if (readOnboarding(device)?.phase !== 'complete') return;
  phase = 'complete';
  show();
  if (state.page.route === 'welcome') goTo('home');
}

/** Going back leads from the account to the choice, and never out of the first run. */
export function closeOnboardingSubview(): boolean {
  if (!state.screens.onboardingPending) return false;
  if (state.page.route === 'account') goTo('welcome');
  // Accepts both routes, so the result is the same whether or not the navigation above has already
  // changed the route.
  return state.page.route === 'account' || state.page.route === 'welcome';
}

/**
 * The name must be a key of WAYS; a click with an unknown one does nothing.
 */
const way = (name: string, face: string, symbol: string | undefined, text: string) =>
  html`<button type="button" class="btn ${face}" data-onboarding="${name}">${symbol && icon(symbol)}${text}</button>`;

export const onboardingScreen = (): Markup =>
  html`<div class="first-run"><div class="scene"><p class="first-run-brand"><img src="assets/icon.svg" alt="Korvane" width="40" height="40"><span aria-hidden="true">KOR<b>VANE</b></span></p><img src="${mascotAsset()}" alt="Pimlo, votre compagnon de jeu" width="200" height="236"></div>
<div class="first-run-text">${phase === 'entry' ? choiceOfProfile() : welcome()}</div></div>`;

const choiceOfProfile = () =>
  html`<h1>Votre place est à la table.</h1><p>Créez votre compte pour retrouver votre profil et votre univers, ou découvrez le jeu en invité.</p>${way(
    'register',
    'primary big',
    'user',
    'Créer un compte',
  )}${way('guest', 'big', 'play', 'Continuer en invité')}${way('login', 'link', undefined, 'J’ai déjà un compte')}<small>En invité, votre progression reste sur cet appareil.</small>`;

function welcome(): Markup {
  const { name } = state.profile;
  // 'Joueur' is the name that hasExistingPlayerSave also treats as not chosen. With it, or with an
  // empty name, the greeting goes without a name.
  const known = name && name !== 'Joueur';
  return html`<h1>Bienvenue${known && `, ${name}`} !</h1><p>Votre salon, vos cartes et de belles parties entre amis vous attendent. Un petit tour avec Pimlo pour découvrir les règles ?</p>${way(
    'tutorial',
    'primary big',
    'book',
    'Commencer le didacticiel',
  )}${way('later', 'big', undefined, 'Plus tard')}<small>Le didacticiel reste accessible dans Apprendre.</small>${
    accountSession()?.details?.verificationRequired &&
    html`<p>Votre adresse e-mail reste à confirmer.</p>${way('verify', 'link', undefined, 'Confirmer mon e-mail')}`
  }`;
}

/** The way back that the account screen offers during the first run. */
export const onboardingAccountActions = (): Markup | undefined =>
  state.screens.onboardingPending
    ? way(
        'entry',
        'link',
        'back',
        phase === 'welcome' ? 'Revenir à la bienvenue' : 'Revenir au choix du profil',
      )
    : undefined;
