import type { Markup } from '../../../shared/markup';
import { appState } from './state';

/** What the markup of the page promises to hold; a wrong id is a fault of ours and shows at once. */
export function byId<T extends HTMLElement = HTMLElement>(id: string): T {
  const element = document.getElementById(id);
  if (!element) throw new Error(`The page holds no #${id}.`);
  return element as T;
}

export const write = (id: string, text: string | number) => {
  byId(id).textContent = String(text);
};

export const fill = (id: string, content: Markup) => {
  byId(id).innerHTML = content.toString();
};

/** Shows or hides an element that is there only when it applies. */
export const show = (element: HTMLElement, isShown: boolean) => element.classList.toggle('hidden', !isShown);

export const isShown = (element: HTMLElement) => !element.classList.contains('hidden');

export const onClick = (id: string, run: () => void) => byId(id).addEventListener('click', run);

/** Hears a form that is sent, which never leaves the page. */
export const onSubmit = (id: string, run: () => void) =>
  byId(id).addEventListener('submit', (event) => {
    event.preventDefault();
    run();
  });

/** The button, in a list that is drawn anew again and again, that was pressed. */
export function onRowClick(id: string, selector: string, run: (button: HTMLElement) => void): void {
  byId(id).addEventListener('click', (event) => {
    const button = (event.target as Element).closest<HTMLElement>(selector);
    if (button) run(button);
  });
}

/** The gold of a slider ends under the middle of its thumb, which is 24 px wide. */
function paintSlider(slider: HTMLInputElement): void {
  const min = Number(slider.min);
  const share = (slider.valueAsNumber - min) / (Number(slider.max) - min);
  slider.style.setProperty('--fill', `calc(${12 - 24 * share}px + ${100 * share}%)`);
}

/** Hears every movement of a slider. */
export function onSlide(id: string, run: (value: number) => void): void {
  const slider = byId<HTMLInputElement>(id);
  paintSlider(slider);
  slider.addEventListener('input', () => {
    paintSlider(slider);
    run(slider.valueAsNumber);
  });
}

/** Moves a slider without anybody being told. */
export function setSlider(id: string, value: number): void {
  const slider = byId<HTMLInputElement>(id);
  slider.valueAsNumber = value;
  paintSlider(slider);
}

/** Chooses an option of a list without anybody being told. What the list shows in its place follows the marks. */
export function setChoice(id: string, value: string): void {
  const select = byId<HTMLSelectElement>(id);
  if (select.value === value) return;
  select.value = value;
  for (const option of select.options) option.toggleAttribute('selected', option.selected);
}

export const onSwitch = (id: string, run: (isOn: boolean) => void) => {
  const box = byId<HTMLInputElement>(id);
  box.addEventListener('change', () => run(box.checked));
};

/** The page's one running message. */
export const setPimloSpeech = (text: string) => write('pimloSpeechText', text);

export type TabId = 'game' | 'lobby' | 'tutorial' | 'social' | 'avatars3d' | 'cards3d' | 'mockups' | 'arch';

export function switchTab(tabId: TabId): void {
  for (const view of document.querySelectorAll<HTMLElement>('.tab-view')) {
    show(view, view.id === `view-${tabId}`);
  }
  for (const tab of document.querySelectorAll<HTMLElement>('.nav-tab')) {
    const isActive = tab.dataset.tab === tabId;
    tab.classList.toggle('active', isActive);
    tab.ariaCurrent = isActive ? 'page' : null;
    if (isActive) tab.scrollIntoView({ block: 'nearest', inline: 'center' });
  }
  // Right under what Pimlo says; on a phone the rest of the header makes room.
  document.getElementById(`view-${tabId}`)?.scrollIntoView();
}

/** Shows a tab of the page's own accord; whoever has begun to do something here is left in peace. */
export function openAtStart(tabId: TabId): void {
  if (navigator.userActivation?.hasBeenActive) return;
  switchTab(tabId);
  scrollTo(0, 0);
}

export interface DialogAction {
  label: string;
  /** `primary`, `danger` or `success`; a plain button without. */
  className?: string;
  /** A dialog never closes by itself: whoever ends it calls `closeModal` first. */
  onClick(): void;
}

/** What had the focus before the dialog took it. */
let focusedBefore: Element | null = null;

export function openModal(title: string, body: string, actions: DialogAction[]): void {
  const overlay = byId('modalOverlay');
  if (!isShown(overlay)) focusedBefore = document.activeElement;
  write('modalTitle', title);
  write('modalBody', body);
  const buttons = actions.map(({ label, className = 'plain', onClick }) => {
    const button = document.createElement('button');
    button.type = 'button';
    button.className = `btn ${className}`;
    button.textContent = label;
    button.addEventListener('click', onClick);
    return button;
  });
  byId('modalActions').replaceChildren(...buttons);
  show(overlay, true);
  keepFocusInDialog(true);
  buttons[0]?.focus({ preventScroll: true });
}

export function closeModal(): void {
  if (!isShown(byId('modalOverlay'))) return;
  show(byId('modalOverlay'), false);
  keepFocusInDialog(false);
  if (focusedBefore instanceof HTMLElement) focusedBefore.focus({ preventScroll: true });
}

function keepFocusInDialog(isOpen: boolean): void {
  for (const region of document.querySelectorAll<HTMLElement>('body > :not(#modalOverlay)')) {
    region.inert = isOpen;
  }
}

const drawings: (() => void)[] = [];

/** Adds to what `renderAll` draws; drawings run in the order in which they were added. */
export const onRender = (draw: () => void) => {
  drawings.push(draw);
};

export const renderAll = () => {
  for (const draw of drawings) draw();
};

export const updateTutorialProgressUI = () =>
  write('tutorialProgressCount', `${Object.keys(appState.completedDrills).length} / 4`);

export function updateStatsUI(): void {
  const { games, wins, rounds } = appState.profile.stats;
  write('statGamesPlayed', games);
  write('statWins', wins);
  write('statRoundsPlayed', rounds);
}

export const SNAPSHOT = 'korvane_local_save_v1';

/** Notes how things stand. The page never reads it: every visit begins afresh. */
export function saveOfflineState(): void {
  // Whoever knows the recovery code owns the account.
  const { recoveryCode: _, ...profile } = appState.profile;
  const { rules, match } = appState;
  try {
    localStorage.setItem(SNAPSHOT, JSON.stringify({ profile, rules, roundNumber: match.roundNumber }));
  } catch {
    // A full or closed storage holds up no game.
  }
}
