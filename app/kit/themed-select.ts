import { html } from '../../shared/markup';
import { element } from './fill';
import { icon } from './icon';
import { closeThemedSelect, openMenu, openSelect, passMenuOn } from './select-menu';

export { closeThemedSelect };

interface Themed {
  trigger: HTMLButtonElement;
  value: HTMLElement;
  name: string;
}

/** The native select stays the source of truth: whoever listens to it needs to know nothing of this file. */
const themed = new WeakMap<HTMLSelectElement, Themed>();

/** Gives every new single-choice select its trigger. */
function enhanceSelects(): void {
  const selects = [...document.querySelectorAll<HTMLSelectElement>('select:not([multiple])')];
  for (const select of selects) if (!themed.has(select)) enhance(select);
  const lost = openSelect();
  if (!lost || lost.isConnected) return;
  // Robots and other people draw the page anew at any moment, also while somebody is choosing.
  const heir = selects.find((select) => !select.disabled && offerOf(select) === offerOf(lost));
  if (heir) passMenuOn(heir, themed.get(heir)!.trigger);
  else closeThemedSelect(false);
}

/** Two selects with the same name and options are the same to whoever looks at the page. */
const offerOf = (select: HTMLSelectElement) =>
  JSON.stringify([themed.get(select)?.name, Array.from(select.options, ({ value, text }) => [value, text])]);

function enhance(select: HTMLSelectElement): void {
  const name = fieldName(select);
  const control = element(html`<span class="select-control"></span>`);
  // The name on the trigger lets the focus find it again after a render.
  const trigger = element(
    html`<button type="button" class="themed-select" role="combobox" aria-haspopup="listbox" aria-expanded="false" data-select-name="${name}"><span class="themed-select-value"></span>${icon('chevron')}</button>`,
  ) as HTMLButtonElement;
  select.replaceWith(control);
  control.append(select, trigger);
  select.classList.add('themed-select-source');
  select.tabIndex = -1;
  select.ariaHidden = 'true';
  themed.set(select, { trigger, value: trigger.querySelector('span')!, name });
  synchronize(select);

  // A click on the field's label focuses the native select.
  select.addEventListener('focus', () => trigger.focus());
  trigger.addEventListener('click', () => {
    if (openSelect() === select) closeThemedSelect();
    else openMenu(select, trigger, name);
  });
  trigger.addEventListener('keydown', (event) => {
    if (!['ArrowDown', 'ArrowUp', 'Home', 'End'].includes(event.key)) return;
    event.preventDefault();
    openMenu(select, trigger, name);
  });
}

function fieldName(select: HTMLSelectElement): string {
  if (select.ariaLabel) return select.ariaLabel;
  const label = select.labels[0]?.cloneNode(true) as HTMLElement | undefined;
  for (const part of label?.querySelectorAll('select, button, small, output, input') ?? []) part.remove();
  return label?.textContent?.replace(/\s+/g, ' ').trim() || 'Choisir une option';
}

function synchronize(select: HTMLSelectElement): void {
  const control = themed.get(select);
  if (!control) return;
  const text = select.selectedOptions[0]?.text ?? 'Choisir';
  if (control.value.textContent !== text) control.value.textContent = text;
  control.trigger.disabled = select.disabled;
  control.trigger.ariaLabel = `${control.name} : ${text}`;
}

// Ahead of the screens' own listeners, which may draw the page anew.
for (const name of ['input', 'change'])
  document.addEventListener(
    name,
    ({ target }) => target instanceof HTMLSelectElement && synchronize(target),
    true,
  );

function follow(changes: MutationRecord[]): void {
  if (changes.some(({ type }) => type === 'childList')) enhanceSelects();
  const selects = changes.map(({ target }) => (target as Element).closest?.('select'));
  for (const select of new Set(selects)) if (select) synchronize(select);
}

const observer = new MutationObserver(follow);
observer.observe(document, {
  childList: true,
  subtree: true,
  attributes: true,
  attributeFilter: ['disabled', 'selected'],
});
enhanceSelects();

/** The triggers follow their selects after the current task; whoever needs them before that asks here. */
export const updateSelects = (): void => follow(observer.takeRecords());
