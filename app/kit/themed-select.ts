import { html } from '../../shared/markup';
import { element } from './fill';
import { icon } from './icon';

interface Themed {
  trigger: HTMLButtonElement;
  value: HTMLElement;
  name: string;
}

interface OpenMenu {
  layer: HTMLElement;
  trigger: HTMLButtonElement;
  select: HTMLSelectElement;
}

/** The native select stays the source of truth: whoever listens to it needs to know nothing of this file. */
const themed = new WeakMap<HTMLSelectElement, Themed>();
let open: OpenMenu | undefined;
let menus = 0;

/** Gives every new single-choice select its trigger. A render calls it before it puts the focus back. */
export function enhanceSelects(): void {
  if (open && !open.select.isConnected) closeThemedSelect(false);
  for (const select of document.querySelectorAll<HTMLSelectElement>('select:not([multiple])')) {
    if (!themed.has(select)) enhance(select);
  }
}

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
  select.setAttribute('aria-hidden', 'true');
  themed.set(select, { trigger, value: trigger.querySelector('span')!, name });
  synchronize(select);

  // A click on the field's label focuses the native select.
  select.addEventListener('focus', () => trigger.focus());
  trigger.addEventListener('click', () => {
    if (open?.select === select) closeThemedSelect();
    else openMenu(select);
  });
  trigger.addEventListener('keydown', (event) => {
    if (!['ArrowDown', 'ArrowUp', 'Home', 'End'].includes(event.key)) return;
    event.preventDefault();
    openMenu(select);
  });
}

function fieldName(select: HTMLSelectElement): string {
  const own = select.getAttribute('aria-label');
  if (own) return own;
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
  control.trigger.setAttribute('aria-label', `${control.name} : ${text}`);
}

function openMenu(select: HTMLSelectElement): void {
  closeThemedSelect(false);
  const control = themed.get(select);
  if (!control || select.disabled) return;
  const { trigger, name } = control;
  const id = `select-options-${++menus}`;
  const layer = element(
    html`<div class="themed-select-layer"><div class="themed-select-menu" role="listbox" id="${id}" aria-label="${name}">${Array.from(
      select.options,
      (option, index) =>
        html`<button type="button" role="option" aria-selected="${String(option.selected)}" data-option-index="${index}"${
          isDisabled(option) && html` disabled`
        }>${option.text}${option.selected && icon('check')}</button>`,
    )}</div></div>`,
  );
  // Inside a dialog the menu belongs to the dialog, whose focus trap would refuse it elsewhere.
  (trigger.closest('[role=dialog], dialog') ?? document.body).append(layer);
  trigger.setAttribute('aria-expanded', 'true');
  trigger.setAttribute('aria-controls', id);
  open = { layer, trigger, select };

  const menu = layer.firstElementChild as HTMLElement;
  place(menu, trigger);
  const enabled = enabledOptions(menu);
  const first = enabled.find((option) => option.getAttribute('aria-selected') === 'true') ?? enabled[0];
  if (first) focusOption(menu, first);

  layer.addEventListener('click', (event) => {
    const option = (event.target as Element).closest<HTMLButtonElement>('[data-option-index]');
    if (option) choose(select, Number(option.dataset.optionIndex));
  });
  layer.addEventListener('pointerdown', (event) => {
    if (event.target !== layer) return;
    event.preventDefault();
    event.stopPropagation();
    swallowClick();
    closeThemedSelect();
  });
  layer.addEventListener('wheel', (event) => event.target === layer && event.preventDefault(), {
    passive: false,
  });
  layer.addEventListener('keydown', (event) => moveInMenu(event, menu));
}

const isDisabled = (option: HTMLOptionElement): boolean =>
  option.disabled || (option.parentElement instanceof HTMLOptGroupElement && option.parentElement.disabled);

const enabledOptions = (menu: HTMLElement) => [
  ...menu.querySelectorAll<HTMLButtonElement>('button:not(:disabled)'),
];

function place(menu: HTMLElement, trigger: HTMLElement): void {
  const box = trigger.getBoundingClientRect();
  const { clientWidth } = document.documentElement;
  const width = Math.min(Math.max(box.width, 200), clientWidth - 24, 440);
  menu.style.width = `${width}px`;
  menu.style.left = `${Math.max(12, Math.min(box.left, clientWidth - width - 12))}px`;
  const height = menu.offsetHeight;
  const fitsBelow = innerHeight - box.bottom - 12 >= height;
  menu.style.top = `${Math.max(12, fitsBelow ? box.bottom + 5 : box.top - height - 5)}px`;
}

function focusOption(menu: HTMLElement, option: HTMLElement): void {
  option.focus({ preventScroll: true });
  const below = option.offsetTop + option.offsetHeight - menu.clientHeight;
  menu.scrollTop = Math.min(Math.max(menu.scrollTop, below + 6), option.offsetTop - 6);
}

function moveInMenu(event: KeyboardEvent, menu: HTMLElement): void {
  if (event.key === 'Tab') {
    // The browser moves on from wherever the focus is when this handler ends.
    closeThemedSelect();
    return;
  }
  const options = enabledOptions(menu);
  const current = options.indexOf(document.activeElement as HTMLButtonElement);
  const targets: Record<string, number> = {
    ArrowDown: (current + 1) % options.length,
    ArrowUp: (current <= 0 ? options.length : current) - 1,
    Home: 0,
    End: options.length - 1,
  };
  const target = targets[event.key];
  if (target === undefined && event.key !== 'Escape') return;
  event.preventDefault();
  event.stopPropagation();
  if (event.key === 'Escape') closeThemedSelect();
  else if (options[target!]) focusOption(menu, options[target!]!);
}

function choose(select: HTMLSelectElement, index: number): void {
  closeThemedSelect();
  if (select.selectedIndex === index) return;
  select.selectedIndex = index;
  synchronize(select);
  select.dispatchEvent(new Event('input', { bubbles: true }));
  select.dispatchEvent(new Event('change', { bubbles: true }));
}

/** The press that closed the menu would end as a click on whatever lies below it. */
function swallowClick(): void {
  const gesture = new AbortController();
  const { signal } = gesture;
  addEventListener(
    'click',
    (event) => {
      // A click without a press comes from the keyboard.
      if (!event.detail) return;
      event.preventDefault();
      event.stopPropagation();
      gesture.abort();
    },
    { capture: true, signal },
  );
  setTimeout(() => addEventListener('pointerdown', () => gesture.abort(), { capture: true, signal }));
}

/** Closes the open menu, the focus going back to its trigger; true when one was open. */
export function closeThemedSelect(restore = true): boolean {
  if (!open) return false;
  const { layer, trigger } = open;
  open = undefined;
  layer.remove();
  trigger.setAttribute('aria-expanded', 'false');
  trigger.removeAttribute('aria-controls');
  if (restore && trigger.isConnected) trigger.focus({ preventScroll: true });
  return true;
}

document.addEventListener(
  'change',
  ({ target }) => target instanceof HTMLSelectElement && synchronize(target),
  true,
);
addEventListener('resize', () => closeThemedSelect());
document.addEventListener('visibilitychange', () => document.hidden && closeThemedSelect(false));

new MutationObserver((changes) => {
  if (changes.some(({ type }) => type === 'childList')) enhanceSelects();
  const selects = changes.map(({ target }) => (target as Element).closest?.('select'));
  for (const select of new Set(selects)) if (select) synchronize(select);
}).observe(document, {
  childList: true,
  subtree: true,
  attributes: true,
  attributeFilter: ['disabled', 'selected'],
});
enhanceSelects();
