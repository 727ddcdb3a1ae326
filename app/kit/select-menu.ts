import { html } from '../../shared/markup';
import { element } from './fill';
import { icon } from './icon';

interface OpenMenu {
  layer: HTMLElement;
  trigger: HTMLElement;
  select: HTMLSelectElement;
}

let open: OpenMenu | undefined;
let menus = 0;

export const openSelect = (): HTMLSelectElement | undefined => open?.select;

export function openMenu(select: HTMLSelectElement, trigger: HTMLElement, name: string): void {
  closeThemedSelect(false);
  if (select.disabled) return;
  const id = `select-options-${++menus}`;
  const layer = element(
    html`<div class="themed-select-layer"><div class="themed-select-menu" role="listbox" id="${id}" aria-label="${name}">${Array.from(select.options, optionButton)}</div></div>`,
  );
  // Inside a dialog the menu belongs to the dialog, whose focus trap would refuse it elsewhere.
  (trigger.closest('[role=dialog], dialog') ?? document.body).append(layer);
  open = { layer, trigger, select };
  announce(open);

  const menu = layer.firstElementChild as HTMLElement;
  arrive(trigger);
  place(menu, trigger);
  const enabled = enabledOptions(menu);
  const first = enabled.find((option) => option.ariaSelected === 'true') ?? enabled[0];
  if (first) focusOption(menu, first);

  layer.addEventListener('click', (event) => {
    const option = (event.target as Element).closest<HTMLButtonElement>('[data-option-index]');
    if (option && open) choose(open.select, Number(option.dataset.optionIndex));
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

function announce({ layer, trigger }: OpenMenu): void {
  trigger.setAttribute('aria-expanded', 'true');
  trigger.setAttribute('aria-controls', layer.firstElementChild!.id);
}

/** The page was drawn anew: the open menu goes on for the select that took the place of its own. */
export function passMenuOn(select: HTMLSelectElement, trigger: HTMLElement): void {
  // A dialog that was drawn anew has taken its menu along.
  if (!open?.layer.isConnected) {
    closeThemedSelect(false);
    return;
  }
  Object.assign(open, { select, trigger });
  announce(open);
}

const optionButton = (option: HTMLOptionElement, index: number) =>
  html`<button type="button" role="option" aria-selected="${String(option.selected)}" data-option-index="${index}"${
    isDisabled(option) && html` disabled`
  }>${option.text}${option.selected && icon('check')}</button>`;

const isDisabled = ({ disabled, parentElement: group }: HTMLOptionElement): boolean =>
  disabled || (group instanceof HTMLOptGroupElement && group.disabled);

const enabledOptions = (menu: HTMLElement) => [
  ...menu.querySelectorAll<HTMLButtonElement>('button:not(:disabled)'),
];

/**
 * A dialog or panel that is still moving in stands where it will stay. While it moves, its button isn't in its
 * place yet, and the layer inside measures from the dialog's corner instead of the window's.
 */
function arrive(trigger: HTMLElement): void {
  for (let box = trigger.parentElement; box; box = box.parentElement)
    for (const animation of box.getAnimations?.() ?? [])
      if (animation.effect?.getComputedTiming().endTime !== Infinity) animation.finish();
}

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
  if (target === undefined) closeThemedSelect();
  else if (options[target]) focusOption(menu, options[target]);
}

/** Whoever listens to the native select hears the choice as if it had been made there. */
function choose(select: HTMLSelectElement, index: number): void {
  closeThemedSelect();
  if (select.selectedIndex === index) return;
  select.selectedIndex = index;
  for (const name of ['input', 'change']) select.dispatchEvent(new Event(name, { bubbles: true }));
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

addEventListener('resize', () => closeThemedSelect());
document.addEventListener('visibilitychange', () => document.hidden && closeThemedSelect(false));
