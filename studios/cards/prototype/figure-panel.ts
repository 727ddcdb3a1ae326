/*
 * Shows the state of the figures in the page: a roster to choose from, and the texts, sliders and
 * lists for the selected one. Data flows one way, from `studio3dState` and `perCharState` to the
 * page, so whoever changes these has to call the two render functions again.
 */
import { html } from '../../../shared/markup';
import { degrees, foldedDegrees } from './angles';
import { CHARACTERS_3D, type Character3D, characterOf, shortName } from './figures';
import { byId, setChoice, setSlider, write } from './page';
import { type CharacterPose, perCharState, studio3dState } from './poses';
import { redraw } from './redraw';

/**
 * This and the next two rely on the state holding only ids that the roster and the poses know.
 */
export const selected = (): Character3D => characterOf(studio3dState.selectedCharId)!;
export const equipped = (): Character3D => characterOf(studio3dState.equippedCharId)!;
/**
 * The pose itself, not a copy: writing to it changes how the figure stands.
 */
export const selectedPose = (): CharacterPose => perCharState[studio3dState.selectedCharId]!;

/** Everybody one can choose. */
export function renderCharacterRosterGrid(): void {
  // Selected and equipped are separate: one presses the button, the other adds the mark.
  // Thumbnails borrow the source of the page's hidden portraits, so the two Pimlos look alike
  // here.
  const { selectedCharId, equippedCharId } = studio3dState;
  redraw(
    'character3dRosterGrid',
    html`${CHARACTERS_3D.map(
      ({ id, imgId, name, badge }) => html`<button
        type="button"
        class="choice-3d char-3d-card"
        data-char3d-id="${id}"
        aria-pressed="${String(id === selectedCharId)}"
      >
        <img src="${byId<HTMLImageElement>(imgId).src}" alt="${name}" />
        <span class="char-3d-words">
          <span class="char-3d-badge">${badge}</span>
          ${id === equippedCharId && html`<span class="char-3d-equipped">✓ Équipé</span>`}
          <b>${name}</b>
          <small>Cliquer pour bouger seul</small>
        </span>
      </button>`,
    )}`,
  );
}

/** Texts, sliders and lists show how the selected figure stands. */
export function syncSlidersToSelectedCharacter(): void {
  const character = selected();
  const pose = selectedPose();
  write('studio3dCharTitle', character.name);
  write(
    'studio3dCharSubtitle',
    `${character.role} • Clique et glisse ce personnage pour le bouger ou le tourner individuellement en 3D !`,
  );
  // Yaw can pass a full turn, so it is folded to the half turn either way that the slider shows.
  const yaw = foldedDegrees(pose.yawRad);
  setSlider('rng3dYawAngle', yaw);
  write('badge3dAngle', `${shortName(character)} | Angle Y: ${yaw}° | X: ${degrees(pose.pitchRad)}°`);

  // Sideways and depth are shown as distances from the resting place. Karim rests at 3.3, so a
  // `posX` of 3.8 reads 0.50.
  const offsets = {
    PosX: pose.posX - character.defaultX,
    PosY: pose.posY,
    PosZ: pose.posZ - character.defaultZ,
  };
  for (const [name, offset] of Object.entries(offsets)) {
    // Rounding once keeps slider and label in agreement, and -0.004 reads 0.00 instead of -0.00.
    const hundredths = Math.round(offset * 100);
    setSlider(`rngInd${name}`, hundredths);
    write(`lblInd${name}`, (hundredths / 100).toFixed(2));
  }
  const size = Math.round(pose.scale * 100);
  setSlider('rngIndScale', size);
  write('lblIndScale', `${size}%`);
  for (const [name, turn] of [
    ['HeadYaw', pose.headYawDeg],
    ['ArmPose', pose.armPoseDeg],
  ] as const) {
    // These two are already kept in degrees and need no conversion.
    setSlider(`rngInd${name}`, turn);
    write(`lblInd${name}`, `${turn}°`);
  }
  setChoice('sel3dAccessory', pose.accessory);
  setChoice('sel3dCardAura', String(pose.orbitCards));
}
