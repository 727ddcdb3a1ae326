/*
 * Wires what surrounds the tabs: the navigation, the audio drawer and the phone preview.
 * `wireFrame` is the way in and expects the page's elements to be there. The controls are drawn
 * from the tables below and write straight back to `audioSettings`.
 */
import { html } from '../../../shared/markup';
import { byId, fill, isShown, onClick, onSlide, onSwitch, show, switchTab, type TabId, write } from './page';
import { appState, audioSettings } from './state';
import { slider } from './tabs/slider';

type Level = 'sfx' | 'pimlo' | 'react' | 'music' | 'voice';

/**
 * The id is a stem: `VolSfx` gives the slider `rngVolSfx` and the label `lblVolSfx`.
 */
const LEVELS: [id: string, text: string, level: Level][] = [
  ['VolSfx', 'Effets de cartes :', 'sfx'],
  ['VolPimlo', 'Voix Pimlo :', 'pimlo'],
  ['VolReact', 'Réactions :', 'react'],
  ['VolMusic', 'Musique :', 'music'],
  ['VolVoice', 'Discussions :', 'voice'],
];

const SWITCHES: [id: string, text: string, setting: 'reduceAnim' | 'autoDucking'][] = [
  ['chkReduceAnim', 'Réduire animations', 'reduceAnim'],
  ['chkAutoDucking', 'Ducking vocal auto', 'autoDucking'],
];

/**
 * Rounded because 0.29 × 100 comes out a little under 29.
 */
const percent = (level: number) => `${Math.round(level * 100)}%`;

function wireAudioDrawer(): void {
  // The drawer has to be filled before the loops below can find its controls.
  fill(
    'audioDrawer',
    html`${LEVELS.map(([id, text, level]) =>
      slider(id, text, 0, 100, audioSettings[level] * 100, percent(audioSettings[level])),
    )}
    ${SWITCHES.map(
      ([id, text, setting]) => html`<label class="switch-row">
        <span>${text}</span>
        <input type="checkbox" role="switch" id="${id}" ${audioSettings[setting] && 'checked'} />
      </label>`,
    )}`,
  );
  for (const [id, , level] of LEVELS) {
    onSlide(`rng${id}`, (value) => {
      write(`lbl${id}`, `${value}%`);
      // Sliders run from 0 to 100 but levels from 0 to 1, so 35 is kept as 0.35.
      audioSettings[level] = value / 100;
    });
  }
  for (const [id, , setting] of SWITCHES) {
    onSwitch(id, (isOn) => {
      audioSettings[setting] = isOn;
    });
  }
  onClick('btnToggleAudioPanel', () => {
    const drawer = byId('audioDrawer');
    show(drawer, !isShown(drawer));
    // Asked again after the change, so it tells the new state.
    byId('btnToggleAudioPanel').ariaExpanded = String(isShown(drawer));
  });
}

function togglePhoneFrame(): void {
  appState.androidPreview = !appState.androidPreview;
  byId('appViewportWrapper').classList.toggle('phone-frame', appState.androidPreview);
  show(byId('androidStatusBar'), appState.androidPreview);
  // The button names the view that the next click leads to, not the present one.
  write('btnToggleViewport', appState.androidPreview ? '🖥️ Vue Web Plein Écran' : '📱 Vue Android');
}

/** The tabs, the audio drawer and the phone frame around the page. */
export function wireFrame(): void {
  // Only tabs present at this moment are wired, and each needs a `data-tab` that is a valid
  // `TabId`, since the cast checks nothing.
  for (const tab of document.querySelectorAll<HTMLElement>('.nav-tab')) {
    tab.addEventListener('click', () => switchTab(tab.dataset.tab as TabId));
  }
  onClick('btnToggleViewport', togglePhoneFrame);
  wireAudioDrawer();
}
