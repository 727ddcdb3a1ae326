/*
 * Adds controls to a screen that has just been drawn. Each render replaces the screen's content,
 * so addControls has to run after it and chooses by route what to insert. A slot that isn't on the
 * page is passed over.
 */
import { hub } from '../core/hub';
import { onDemand } from '../core/on-demand';
import { state } from '../core/state';
import { element, fill } from '../kit/fill';
import { html, icon, type Markup } from '../kit/index';
import { onboardingAccountActions } from '../screens/onboarding/onboarding';
import { rosterEditor } from '../screens/setup/panels';

const main = () => document.getElementById('main-content')!;
const add = (place: string, content: Markup) =>
  main()
    .querySelector(place)
    ?.append(element(html`<div class="stack">${content}</div>`));

/** Whoever plays at once needs none. */
const presets = onDemand(() => import('../screens/rules/presets'));

/** Controls of one room on another room's screen, put there after each render. */
export function addControls(): void {
  const { route } = state.page;
  if (route === 'setup') {
    add('[data-setup-roster-slot]', rosterEditor());
    const panel = presets.now();
    // The presets may not be loaded yet. Loading them ends in a render, after which this code runs
    // again and finds them; a failed load leaves the slot empty.
    if (panel) add('[data-setup-presets-slot]', panel.configurationControls());
    else presets.load().then(hub.render, () => {});
  }
  if (route === 'account' && state.screens.onboardingPending) leadBackToFirstRun();
}

function leadBackToFirstRun(): void {
  main().prepend(element(html`<div>${onboardingAccountActions()}</div>`));
  const guest = main().querySelector<HTMLElement>('.account-welcome [data-route="setup"]');
  if (!guest) return;
  // Without its route the button no longer leads to the setup screen; the onboarding attribute
  // takes over the press.
  delete guest.dataset.route;
  guest.dataset.onboarding = 'guest';
  fill(guest, html`${icon('play')}Continuer en invité`);
}
