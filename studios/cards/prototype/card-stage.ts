/*
 * Shows the 3D cards or deck boxes on a stage and moves them over time. openCardStage has to come
 * first, since the other functions do nothing without a stage. buildCards makes the meshes for the
 * current view mode and has to run again when the selection or tier changes; drawCards only places
 * the existing ones and renders a frame. The two are linked by cardMeshMap, whose ids also lead to
 * the transforms in cards3dState.
 */
import * as THREE from 'three';
import { CARD_TIERS } from '../../../shared/catalog-tiers';
import { build3DCardMesh, build3DDeckBoxMesh } from '../models';
import { release } from '../release';
import { SPECIAL_CARDS_3D } from '../specials';
import { type CardsViewMode, cards3dState, selectedCard, selectedTier } from './cards3d';
import { openStage, type Stage } from './stage';

let stage: Stage | undefined;

/** By the id of the card or the tier that each shows. */
const cardMeshMap = new Map<string, THREE.Group>();

export function openCardStage(container: HTMLElement): void {
  stage = openStage(container, {
    ...{ fov: 40, eye: [0, 0.1, 7.2], ambient: 1.05 },
    isMirrored: true,
    lamps: [
      [0xfffbeb, 1.35, 4, 6, 7],
      [0x38bdf8, 0.75, -5, -2, 5],
    ],
    colours: {
      outputEncoding: THREE.sRGBEncoding,
      toneMapping: THREE.LinearToneMapping,
      toneMappingExposure: 0.62,
    },
  });
}

/**
 * Each mode gives a list of builders by id and not finished groups, so in solo focus nothing is
 * built for the hidden items. The selected tier, card and fan opening are read from the state
 * during the build.
 */
const ITEMS: Record<CardsViewMode, () => Record<string, (isSelected: boolean) => THREE.Group>> = {
  specials: () =>
    Object.fromEntries(
      SPECIAL_CARDS_3D.map((card) => [
        card.id,
        (isSelected) => build3DCardMesh(card, selectedTier(), card.id, isSelected),
      ]),
    ),
  // The state holds a percentage and the box wants a fraction: 50 becomes 0.5.
  decks: () =>
    Object.fromEntries(
      CARD_TIERS.map((tier) => [
        tier.id,
        (isSelected) => build3DDeckBoxMesh(tier, cards3dState.fanOpenPct / 100, isSelected),
      ]),
    ),
  tiers: () =>
    Object.fromEntries(
      CARD_TIERS.map((tier) => [
        tier.id,
        (isSelected) => build3DCardMesh(selectedCard(), tier, tier.id, isSelected),
      ]),
    ),
};

export function buildCards(activeId: string): void {
  if (!stage) return;
  // Has to come before clear, while the group still holds the old meshes that are to be released.
  release(stage.group);
  stage.group.clear();
  cardMeshMap.clear();
  for (const [id, build] of Object.entries(ITEMS[cards3dState.viewMode]())) {
    const isSelected = id === activeId;
    // Skipped items stay out of the map as well, so drawCards never meets them.
    if (cards3dState.soloFocus && !isSelected) continue;
    const item = build(isSelected);
    cardMeshMap.set(id, item);
    stage.group.add(item);
  }
}

export const pickCardAtPointer = (x: number, y: number) => stage?.pick(x, y, 'cardItemId');

/** Draws the cards as they lie at this second. */
export function drawCards(timeSec: number): void {
  if (!stage) return;
  const { viewMode, soloFocus, perItemTransform } = cards3dState;
  const { sin } = Math;
  let layer = 0;
  for (const [id, item] of cardMeshMap) {
    // The rows of cards overlap: the lower one lies on the upper one.
    layer += 0.002;
    // Each id on the stage needs an entry in perItemTransform.
    const { x, y, z, yaw, pitch } = perItemTransform[id]!;
    // In solo focus the stored position is ignored and the card floats at the centre, though it
    // keeps its rotation. Otherwise x shifts the phase of the bobbing, so neighbours in a row rise
    // at different moments.
    if (soloFocus) item.position.set(0, 0.06 * sin(2 * timeSec), 0);
    else item.position.set(x, y + 0.05 * sin(2 * timeSec + x), z + layer);
    item.scale.setScalar(soloFocus ? 1.38 : 0.95);
    item.rotation.set(pitch, yaw, 0);
  }
  if (soloFocus) stage.look(4.4);
  else stage.look(7.4, viewMode === 'specials' ? 2 : 2.15);
  stage.render();
}
