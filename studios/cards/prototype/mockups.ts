/*
 * Draws the gallery of mockup screens: the list to choose from, the texts of the chosen screen and
 * its wireframe inside a device frame. Two module variables hold the choice and the format. The
 * list and format handlers change one of them and then have the whole gallery drawn again, so the
 * page follows from those two values alone. `wireMockups` needs the page's elements to exist
 * already, because `byId` throws for a missing id.
 */
import { html } from '../../../shared/markup';
import { APP_SCREENS_MOCKUPS } from './mockup-screens';
import { byId, fill, onClick, onRowClick, switchTab, write } from './page';
import { redraw } from './redraw';
import { playSynthSound } from './sound';

let activeMockupScreenId = 'scr_1_home_auth';
/** A browser or a tablet in place of a phone. */
let mockupWideFormat = false;

/**
 * An id that matches no screen falls back to the first one; the list must therefore hold at least
 * one.
 */
const activeScreen = () =>
  APP_SCREENS_MOCKUPS.find(({ id }) => id === activeMockupScreenId) ?? APP_SCREENS_MOCKUPS[0]!;

export function renderMockupExplorer(): void {
  // The pressed mark below compares with this screen's id and not with the stored one, so the
  // fallback is marked too.
  const active = activeScreen();
  redraw(
    'mockupScreenSelectorList',
    html`${APP_SCREENS_MOCKUPS.map(
      ({ id, num, category, title }) =>
        html`<button type="button" class="mockup-scr-btn" data-scr-id="${id}" aria-pressed="${String(id === active.id)}"><small>${category}</small><b>${title}</b><span>#${num}</span></button>`,
    )}`,
  );
  write('mockupActiveBadge', `Écran ${active.num} / 10 • ${active.category}`);
  write('mockupActiveTitle', active.title);
  write('mockupActiveUxGoal', active.uxGoal);
  write('mockupActiveSecurityNote', active.securityNote);
  fill('mockupActiveComponentsList', html`${active.components.map((text) => html`<li>${text}</li>`)}`);

  byId('btnMockupFormatPhone').ariaPressed = String(!mockupWideFormat);
  byId('btnMockupFormatWeb').ariaPressed = String(mockupWideFormat);
  // The class sits on the container itself, so replacing the container's content next doesn't lose
  // it.
  byId('mockupDeviceContainer').classList.toggle('wide', mockupWideFormat);
  fill(
    'mockupDeviceContainer',
    html`<div class="device-status">
        <span>${mockupWideFormat ? `🌐 ${location.host} (Web / Tablette)` : '📱 Korvane Android'}</span>
        <span>🔋 96% • 5G</span>
      </div>
      <div class="wire">${active.wireframeHtml}</div>
      <div class="device-bar"><span>🏠 Accueil</span><span>🎮 Table</span><span>🧊 3D</span><span>👤 Profil</span></div>`,
  );
}

export function wireMockups(): void {
  // Heard on the list and not on its buttons, which each drawing may replace.
  onRowClick('mockupScreenSelectorList', '[data-scr-id]', ({ dataset }) => {
    activeMockupScreenId = dataset.scrId!;
    playSynthSound('card');
    renderMockupExplorer();
  });
  // Called while wiring; the function it returns is what runs on a click.
  const useFormat = (isWide: boolean) => () => {
    mockupWideFormat = isWide;
    renderMockupExplorer();
  };
  onClick('btnMockupFormatPhone', useFormat(false));
  onClick('btnMockupFormatWeb', useFormat(true));
  onClick('btnJumpToRealScreen', () => {
    playSynthSound('zobra');
    switchTab(activeScreen().targetTab);
  });
  renderMockupExplorer();
}
