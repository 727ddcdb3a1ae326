/*
 * Puts the deck on the table and deals, flips and clears the cards. `buildGameplayLayer` has to
 * run first, with the card textures and the table's root group at hand, because dealing adds to
 * the group it creates. `dealNextCard` and `flipSingleCard` only record where a movement starts
 * and ends; `moveCards` carries it out step by step. All of them share `page.dealtCards`, in which
 * a card's place is also its slot and its front.
 */
import * as THREE from 'three';
import { type DealtCard, interactive as page } from '../../page';
import { trueColours } from '../assemble';
import { settle } from '../cameras';
import { write } from '../panels';

const SIZE = { width: 0.58, height: 0.86, corner: 0.04 };

/**
 * `Object.assign` returns `page` itself, so `sockets` and `page.UNIVERSAL_SOCKETS` are one object.
 * Its vectors must be cloned or copied, never moved.
 */
const { UNIVERSAL_SOCKETS: sockets } = Object.assign(page, {
  UNIVERSAL_SOCKETS: {
    deckPlayer: new THREE.Vector3(2.12, 0.12, 0.68),
    timerProp: new THREE.Vector3(-2.12, 0.04, -1.02),
    currencyProp: new THREE.Vector3(-2.12, 0.04, 0.82),
    cardSlots: [
      new THREE.Vector3(-1.18, 0.032, 0.28),
      new THREE.Vector3(-0.39, 0.032, 0.28),
      new THREE.Vector3(0.39, 0.032, 0.28),
      new THREE.Vector3(1.18, 0.032, 0.28),
      new THREE.Vector3(0, 0.032, -0.56),
    ],
  },
  dealtCards: [] as DealtCard[],
  hoveredObject: null,
});

/** Lying paper with round corners; its materials are those of the upper side, the lower side and the edge. */
function paper(thickness: number): THREE.BufferGeometry {
  const { width, height, corner } = SIZE;
  const outline = new THREE.Shape();
  // The centres of the corner arcs, 0.25 and 0.39 from the middle. Each arc starts across from the
  // end of the one before, and the shape joins them with the straight edges.
  const [x, y] = [width / 2 - corner, height / 2 - corner];
  outline.absarc(x, y, corner, 0, Math.PI / 2, false);
  outline.absarc(-x, y, corner, Math.PI / 2, Math.PI, false);
  outline.absarc(-x, -y, corner, Math.PI, Math.PI * 1.5, false);
  outline.absarc(x, -y, corner, Math.PI * 1.5, Math.PI * 2, false);
  const geometry = new THREE.ExtrudeGeometry(outline, {
    depth: thickness,
    bevelEnabled: false,
    curveSegments: 5,
  });
  const { position, normal, uv } = geometry.attributes;
  // Maps the outline to 0…1 in both directions. The lower side is mirrored, as it is seen only
  // after a turn about the long axis: x = 0.29 gives u = 1 above and 0 below.
  for (let index = 0; index < position!.count; index++) {
    const across = position!.getX(index) / width;
    uv!.setXY(
      index,
      0.5 + (normal!.getZ(index) < 0 ? -across : across),
      0.5 + position!.getY(index) / height,
    );
  }
  // The lower side comes first, then the upper one, as many triangles each.
  const [lids, edge] = geometry.groups as [{ count: number }, { start: number; count: number }];
  // The extrusion puts both lids into one group with one material. Split in two, they can show
  // different pictures: 0 is the upper side, 1 the lower, 2 the edge.
  geometry.clearGroups();
  geometry.addGroup(0, lids.count / 2, 1);
  geometry.addGroup(lids.count / 2, lids.count / 2, 0);
  geometry.addGroup(edge.start, edge.count, 2);
  // Centred while the thickness still runs along z, then laid flat, which turns the former front
  // upwards.
  return geometry.translate(0, 0, -thickness / 2).rotateX(-Math.PI / 2);
}

function sheet(thickness: number, materials: THREE.Material[]): THREE.Mesh {
  const mesh = new THREE.Mesh(paper(thickness), materials);
  mesh.castShadow = mesh.receiveShadow = true;
  trueColours(mesh);
  return mesh;
}

const varnished = (map: THREE.Texture, roughness: number, metalness: number, clearcoat: number) =>
  new THREE.MeshPhysicalMaterial({ map, roughness, metalness, clearcoat });

export function buildGameplayLayer(): void {
  const cream = new THREE.MeshStandardMaterial({ color: 0xfef3c7, roughness: 0.4 });
  const deck = sheet(0.2, [varnished(page.cardTextures.back, 0.25, 0.15, 0.6), cream, cream]);
  deck.userData.isDeck = true;
  page.deckMeshGroup = new THREE.Group().add(deck);
  page.deckMeshGroup.position.copy(sockets.deckPlayer);
  page.gameplayGroup = new THREE.Group().add(page.deckMeshGroup);
  page.rootTableGroup.add(page.gameplayGroup);
}

export const updateCardsCounter = () =>
  write('cards-counter', `${page.dealtCards.length}/${sockets.cardSlots.length}`);

page.dealNextCard = (silent = false) => {
  // A full table is cleared first, so a sixth card starts over in slot 0 with the first front.
  if (page.dealtCards.length >= sockets.cardSlots.length) page.resetCardsOnTable(true);
  // Cards leave the list only all together, so its length is the first free slot.
  const slotIndex = page.dealtCards.length;
  // Each card has materials of its own because clearing the table disposes of them. The textures
  // are shared and outlive that.
  const mesh = sheet(0.016, [
    varnished(page.cardTextures.fronts[slotIndex]!, 0.22, 0.1, 0.65),
    varnished(page.cardTextures.back, 0.25, 0.15, 0.65),
    new THREE.MeshStandardMaterial({ color: 0xf8fafc, roughness: 0.3 }),
  ]);
  // Starts at a height of 0.24, just above the deck, whose top is at 0.12 + 0.2 / 2 = 0.22.
  const startPos = sockets.deckPlayer.clone().setY(sockets.deckPlayer.y + 0.12);
  mesh.position.copy(startPos);
  // Half a turn shows the back, as on the deck; the flight turns it to 0, face up.
  mesh.rotation.z = Math.PI;
  const card: DealtCard = {
    mesh,
    slotIndex,
    isFaceUp: true,
    animating: true,
    progress: 0,
    startPos,
    endPos: sockets.cardSlots[slotIndex]!.clone(),
    startRotZ: Math.PI,
    endRotZ: 0,
  };
  mesh.userData.card = card;
  page.gameplayGroup.add(mesh);
  page.dealtCards.push(card);
  updateCardsCounter();
  page.triggerSpecialTableProp(true);
  if (!silent) page.showToast(`Carte #${slotIndex + 1} distribuée avec reflets PBR !`);
};

page.flipSingleCard = (card) => {
  // A card in motion ignores the request, so its start and end are never swapped halfway.
  if (card.animating) return;
  card.isFaceUp = !card.isFaceUp;
  // Starts from where the card really is, perhaps lifted by the pointer, so that it does not jump.
  card.startPos.copy(card.mesh.position);
  card.endPos.copy(sockets.cardSlots[card.slotIndex]!);
  card.startRotZ = card.mesh.rotation.z;
  card.endRotZ = card.isFaceUp ? 0 : Math.PI;
  card.progress = 0;
  card.animating = true;
};

page.flipAllDealtCards = () => {
  if (!page.dealtCards.length) return page.dealNextCard();
  // The flips start 65 ms apart, so five cards set off within 260 ms, like a wave.
  for (const [index, card] of page.dealtCards.entries())
    setTimeout(() => page.flipSingleCard(card), index * 65);
  page.showToast('Retournement synchronisé des cartes...');
};

page.resetCardsOnTable = (silent = false) => {
  for (const { mesh } of page.dealtCards) {
    page.gameplayGroup.remove(mesh);
    // Taking a mesh out of the scene does not free its buffers on the graphics card; geometry and
    // materials must be disposed of by hand.
    mesh.geometry.dispose();
    for (const material of mesh.material as THREE.Material[]) material.dispose();
  }
  // Empties the same array in place, so whoever holds a reference to it sees the cards gone.
  page.dealtCards.length = 0;
  updateCardsCounter();
  if (!silent) page.showToast('Tapis vidé — cartes rassemblées dans le sabot.');
};

export function moveCards(delta: number): void {
  for (const card of page.dealtCards) {
    const { mesh, startPos, endPos, startRotZ, endRotZ } = card;
    if (!card.animating) {
      const height = endPos.y + (page.hoveredObject === mesh ? 0.09 : 0);
      // Covers a share of the remaining way each time, 12 / 60 = 0.2 at a `delta` of 1/60, so a
      // card rises under the pointer and sinks back softly.
      mesh.position.y += (height - mesh.position.y) * 12 * delta;
      continue;
    }
    // A flight takes 1 / 2.3 ≈ 0.43 units of `delta`. It is capped at 1 so that no card overshoots
    // its slot.
    card.progress = Math.min(1, card.progress + 2.3 * delta);
    card.animating = card.progress < 1;
    const share = settle(card.progress);
    mesh.position.lerpVectors(startPos, endPos, share);
    // The arc is added to the height that `lerpVectors` has just set afresh, so it never adds up.
    // It is 0 at both ends and 0.68 halfway.
    mesh.position.y += 0.68 * Math.sin(share * Math.PI);
    mesh.rotation.z = startRotZ + (endRotZ - startRotZ) * share;
  }
}
