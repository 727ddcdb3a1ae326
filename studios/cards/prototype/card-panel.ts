/*
 * Fills the side panel of the 3D card view from the shared cards3dState. One function redraws the
 * two lists of choices, tiers and special cards, and marks the selected and equipped ones; the
 * other brings sliders, labels and badges in line with the rotation of the active item. Neither
 * changes the state.
 */
import { CARD_TIERS } from '../../../shared/catalog-tiers';
import { html } from '../../../shared/markup';
import { SPECIAL_CARDS_3D } from '../specials';
import { degrees, foldedDegrees } from './angles';
import { cards3dState, getActiveManipulatedItemId, selectedCard, selectedTier } from './cards3d';
import { setSlider, write } from './page';
import { redraw } from './redraw';

/**
 * Relies on the active id having an entry in perItemTransform; without one, reading the angles in
 * syncCards3DSliders would throw.
 */
export const activeItem = () => cards3dState.perItemTransform[getActiveManipulatedItemId()]!;

/**
 * Gives what follows the first mark, which has to be a single character. If the mark is absent,
 * indexOf returns -1 and the whole text is kept.
 */
const after = (text: string, mark: string) => text.slice(text.indexOf(mark) + 1).trim();

export function renderCards3DSidebarGrids(): void {
  const { selectedTierId, equippedTierId, selectedCardId } = cards3dState;
  redraw(
    'deckTiersGrid',
    html`${CARD_TIERS.map(
      ({ id, badge, name, desc, price }) => html`<button
        type="button"
        class="choice-3d tier-row"
        data-tier-id="${id}"
        aria-pressed="${String(id === selectedTierId)}"
      >
        <span>
          <span class="pill">${badge}</span>
          <b>${after(name, '—')}</b>
          <small>${desc}</small>
        </span>
        <span class="tier-price">${id === equippedTierId ? '✓ Équipé' : price.split('(')[0]}</span>
      </button>`,
    )}`,
  );
  // The pictures are borrowed from images already on the page; a card whose image isn't there is
  // listed without one.
  redraw(
    'individualCards3dGrid',
    html`${SPECIAL_CARDS_3D.map(({ id, imgId, name, rule }) => {
      const picture = document.getElementById(imgId) as HTMLImageElement | null;
      return html`<button
        type="button"
        class="choice-3d spec-row"
        data-spec-id="${id}"
        aria-pressed="${String(id === selectedCardId)}"
      >
        ${picture && html`<img src="${picture.src}" alt="${name}" />`}
        <span>
          <b>${name}</b>
          <small>${rule}</small>
        </span>
      </button>`;
    })}`,
  );
}

/**
 * The yaw may have gone round several times, so it is folded first: 270 degrees shows as -90. The
 * pitch is shown unfolded.
 */
export function syncCards3DSliders(): void {
  const { yaw, pitch } = activeItem();
  const turn = foldedDegrees(yaw);
  setSlider('rngCard3dYaw', turn);
  setSlider('rngCardIndPitch', degrees(pitch));
  write('lblCardIndPitch', `${degrees(pitch)}°`);
  const { badge, name } = selectedTier();
  const label = cards3dState.viewMode === 'specials' ? selectedCard().name : `${badge} ${after(name, ':')}`;
  write('badgeCard3dSelected', `Sélection : ${label} | Angle Y: ${turn}°`);
  // Beyond a quarter turn either way the back faces the viewer; exactly 90 still counts as the
  // front.
  write('badgeCard3dSide', Math.abs(turn) > 90 ? `🔄 Verso (Dos ${badge})` : '🃏 Recto & Tranche 3D');
}
