import { state } from '../core/state';
import { element, fill } from '../kit/fill';
import { html, icon } from '../kit/index';
import { onboardingAccountActions } from '../screens/onboarding/onboarding';

/** Whoever looks at the account screen during the first run finds the way back to that; called after each render. */
export function leadBackToFirstRun(): void {
  if (state.page.route !== 'account' || !state.screens.onboardingPending) return;
  const main = document.getElementById('main-content')!;
  main.prepend(element(html`<div>${onboardingAccountActions()}</div>`));
  const guest = main.querySelector<HTMLElement>('.account-welcome [data-route="setup"]');
  if (!guest) return;
  delete guest.dataset.route;
  guest.dataset.onboarding = 'guest';
  fill(guest, html`${icon('play')}Continuer en invité`);
}
