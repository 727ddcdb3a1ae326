/*
 * Offers the felt colour and the light of the salon and applies them while the control is still
 * moving. `input` events reach `change`, which writes into the edited salon and calls `theme`;
 * `keepSalon` waits for the `change` event, when the value is settled.
 */
import { type Field, registerActions, registerFields } from '../../app/core/actions';
import { hub } from '../../app/core/hub';
import { ownSalon } from '../../app/core/rights';
import { state } from '../../app/core/state';
import { theme } from '../../app/core/theme';
import { button, field, html, type Markup, range } from '../../app/kit';
import { chooseSalon, editedSalon, keepSalon } from '../../app/salon/edited-salon';
import { CATALOG } from '../../shared/catalog';
import './furnishing.css';

const USUAL_FELT = '#105342';

/** The felt and the light of the salon. */
export function salonStudio(): Markup {
  // A colour input needs six hex digits, so another `feltColor` gives way to the colour of the
  // table in the catalog, then to `USUAL_FELT`.
  const { feltColor, table, lighting } = editedSalon();
  const felt = /^#[0-9a-f]{6}$/i.test(feltColor)
    ? feltColor
    : (CATALOG.find(({ id }) => id === table)?.color ?? USUAL_FELT);
  return html`<section class="panel stack salon-ambience"><h2>Réglez votre ambiance</h2><p class="muted">Le décor et la table vous suivent, chez vous comme entre amis.</p>${field(
    'Tapis de la table',
    html`<input type="color" value="${felt}" data-salon="feltColor">`,
  )}${range('Lumière du salon', lighting || 65, {
    ...{ min: 25, max: 90, attrs: html`data-salon="lighting"`, output: html`data-salon-output` },
  })}<div>${button('Couleur du modèle', 'reset-felt', { class: 'small' })}</div></section>`;
}

function change(name: string, { value, parentElement: label }: Field): void {
  // Inputs deliver text, and `lighting` is stored as a number.
  Object.assign(editedSalon(), { [name]: name === 'lighting' ? Number(value) : value });
  const output = label?.querySelector('[data-salon-output]');
  if (output) output.textContent = `${value} %`;
  theme();
}

registerFields({ salon: { input: change, change: keepSalon } });
registerActions({
  'reset-felt'() {
    // The new salon starts from `ownSalon()`, so other changes in the dropped preview go too.
    state.studio.preview = undefined;
    chooseSalon({ ...ownSalon(), feltColor: '' });
    hub.render();
  },
});
