import { registerActions } from '../core/actions';
import { isOutdated } from '../core/downloaded';
import { hub } from '../core/hub';
import { state } from '../core/state';
import { begunFields } from '../kit/begun-fields';
import { identity } from '../kit/focus';
import { button, html } from '../kit/index';

const KEY = 'korvane.begun';

export interface Begun {
  route: string;
  /** `drawings` counts how often the new page has been given the value. */
  fields: { selector: string; index: number; value: string; drawings?: number }[];
}

/** The game is in the save or on the server; what has been written and not sent is handed over here. */
function reopen(): void {
  const fields = begunFields().map((field) => {
    const selector = identity(field);
    return { selector, index: [...document.querySelectorAll(selector)].indexOf(field), value: field.value };
  });
  const begun: Begun = { route: state.page.route, fields };
  if (fields.length) sessionStorage.setItem(KEY, JSON.stringify(begun));
  location.reload();
}

/** What the page before this one has handed over. */
export async function goOn(): Promise<void> {
  const begun = sessionStorage.getItem(KEY);
  if (!begun) return;
  sessionStorage.removeItem(KEY);
  (await import('./begun-again')).goOnWriting(JSON.parse(begun));
}

/** A press has asked for something that only the new version still has. */
export const offerReopening = (): void =>
  hub.modal(
    'Nouvelle version',
    html`<p>Korvane a été mis à jour pendant que cette page était ouverte. Rouvrez-la pour continuer : votre partie et ce que vous avez écrit vous attendent.</p>${button(
      'Rouvrir la page',
      'reopen',
      { class: 'wide primary', icon: 'refresh' },
    )}${button('Plus tard', 'close-modal', { class: 'wide' })}`,
  );

registerActions({ reopen });
// Also what nobody has asked for may be missing; the page then opens anew as soon as nobody is disturbed by it.
addEventListener('vite:preloadError', () => void isOutdated());
