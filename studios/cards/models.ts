/*
 * Builds the playing cards and the deck box as three.js groups, painted with textures drawn
 * elsewhere. A card is one merged geometry whose groups pick the edge, front and back materials; a
 * box consists of body, hinged lid and pedestal, with a fan of cards once it is open. Both
 * builders leave the item id in userData, on the group and on the main mesh, so that a hit can be
 * traced to its item. Each call makes new geometries and materials, which the caller has to
 * release.
 */
import * as THREE from 'three';
import { BufferGeometryUtils } from 'three/examples/jsm/utils/BufferGeometryUtils.js';
import { CARD_TIERS, type CardTier } from '../../shared/catalog-tiers';
import { box, cylinder } from '../tables/solids';
import { SPECIAL_CARDS_3D, type SpecialCard } from './specials';
import { getSpecialCardFrontTexture, getTierBackAndBoxTextures } from './textures';

export const CARD_TIERS_3D = CARD_TIERS;

const WIDTH = 1.48;
const HEIGHT = 2.18;
const CORNER = 0.11;
/** Its printed sides lie this far in front of the card, so that they don't shine through each other. */
const HAIR = 0.0008;

/** What the mesh of every card is called. */
export const CARD = 'Carte';
export type CardMesh = THREE.Mesh<THREE.BufferGeometry, THREE.Material[]>;

/** The sides of a box in the order in which it takes its materials. */
export const FRONT = 4;
const BACK = 5;

const BOX = { width: 1.56, height: 2.28, depth: 0.58 };
const LID = 0.12;

/**
 * Turns a colour written in sRGB into the linear values that the lighting reckons with.
 */
const colour = (text: string) => new THREE.Color(text).convertSRGBToLinear();

/**
 * `more` is spread last, so a metalness or roughness given there overrides that of the finish.
 */
const paint = (finish: Partial<CardTier>, text: string, more: THREE.MeshStandardMaterialParameters = {}) =>
  new THREE.MeshStandardMaterial({
    color: colour(text),
    metalness: finish.metalness ?? 0,
    roughness: finish.roughness ?? 1,
    ...more,
  });

/**
 * The centres of the arcs lie one corner radius inside the edges, at 0.63 and 0.98. The arcs run
 * counter-clockwise, and the shape joins the end of one to the start of the next with a straight
 * line.
 */
function outline(): THREE.Shape {
  const [x, y] = [WIDTH / 2 - CORNER, HEIGHT / 2 - CORNER];
  const quarter = Math.PI / 2;
  return new THREE.Shape()
    .absarc(x, y, CORNER, 0, quarter, false)
    .absarc(-x, y, CORNER, quarter, 2 * quarter, false)
    .absarc(-x, -y, CORNER, 2 * quarter, 3 * quarter, false)
    .absarc(x, -y, CORNER, 3 * quarter, 4 * quarter, false) as THREE.Shape;
}

/** One side of the card with the whole picture on it. */
function printedSide(): THREE.BufferGeometry {
  const geometry = new THREE.ShapeGeometry(outline(), 8);
  const { position, uv } = geometry.attributes;
  // ShapeGeometry uses the bare x and y as texture coordinates. This maps them to 0 to 1 over the
  // card: x -0.74 becomes 0 and 0.74 becomes 1.
  for (let at = 0; at < position!.count; at++)
    uv!.setXY(at, position!.getX(at) / WIDTH + 0.5, position!.getY(at) / HEIGHT + 0.5);
  // The extruded body has no index, and geometries can only be merged if all of them have one or
  // none has.
  return geometry.toNonIndexed();
}

/** A box with the round corners and the soft edge of a card; it takes its materials like a box. */
function cardGeometry(thickness: number): THREE.BufferGeometry {
  const soft = 0.008;
  // The bevel adds `soft` at both ends, so the depth is shortened by twice as much: 0.055 leaves
  // 0.039 between the bevels. The negative offset keeps the bevel from widening the outline, and
  // the shift centres the body on z 0.
  const body = new THREE.ExtrudeGeometry(outline(), {
    ...{ depth: thickness - 2 * soft, curveSegments: 8 },
    ...{ bevelThickness: soft, bevelSize: soft, bevelOffset: -soft, bevelSegments: 2 },
  }).translate(0, 0, soft - thickness / 2);
  const front = printedSide().translate(0, 0, thickness / 2 + HAIR);
  // Turned and not mirrored, so that the picture reads the right way round when seen from behind.
  const back = printedSide()
    .rotateY(Math.PI)
    .translate(0, 0, -thickness / 2 - HAIR);
  const card = BufferGeometryUtils.mergeBufferGeometries([body, front, back], true)!;
  // Merging numbers the groups 0, 1, 2. They are renumbered to 0, 4 and 5, the slots that a box
  // uses for an edge, its front and its back.
  [0, FRONT, BACK].forEach((side, index) => {
    card.groups[index]!.materialIndex = side;
  });
  // The merged geometry holds its own copy of the data, so the parts can go.
  for (const part of [body, front, back]) part.dispose();
  return card;
}

export function build3DCardMesh(
  special: SpecialCard,
  tier: CardTier,
  itemId: string,
  selected = false,
): THREE.Group {
  const { metalness, roughness, edgeColor, thickness = 0.055 } = tier;
  const edge = paint(tier, selected ? '#F59E0B' : edgeColor, {
    emissive: colour(selected ? '#B45309' : '#000000'),
    emissiveIntensity: selected ? 0.35 : 0,
  });
  const front = paint(tier, '#FFFFFF', {
    map: getSpecialCardFrontTexture(special, tier),
    metalness: metalness * 0.45,
    roughness: Math.max(0.15, roughness * 0.8),
  });
  const back = paint(tier, '#FFFFFF', { map: getTierBackAndBoxTextures(tier), metalness: metalness * 0.65 });
  // The geometry refers only to slots 0, 4 and 5; the repeated edge fills the places between them.
  const card = new THREE.Mesh(cardGeometry(thickness), [edge, edge, edge, edge, front, back]);
  card.name = CARD;
  card.userData.cardItemId = itemId;

  const group = new THREE.Group();
  group.userData.cardItemId = itemId;
  group.add(card);
  if (selected) {
    const glow = new THREE.MeshBasicMaterial({
      color: colour('#F59E0B'),
      ...{ side: THREE.DoubleSide, toneMapped: false },
    });
    // The inner radius of 1.15 exceeds half the card's height, 1.09, so the ring shows above and
    // below the card while lying behind it.
    const ring = new THREE.Mesh(new THREE.RingGeometry(1.15, 1.22, 96), glow);
    ring.position.z = -0.06;
    group.add(ring);
  }
  return group;
}

/** The cards that rise from the open box. */
function fan(tier: CardTier, open: number): THREE.Group[] {
  return SPECIAL_CARDS_3D.slice(0, 5).map((special, index) => {
    const card = build3DCardMesh(special, tier, tier.id);
    // Runs from -2 to 2, so the middle card stands upright and highest. Fully open, the first card
    // gets a spread of -0.48: x -0.672, y 0.91 and a tilt of about 0.41 radians to the left.
    const side = index - 2;
    const spread = side * 0.24 * open;
    card.scale.setScalar(0.86);
    card.position.set(1.4 * spread, open * (1.15 - 0.12 * Math.abs(side)), 0.05 * side);
    card.rotation.z = -0.85 * spread;
    return card;
  });
}

/** `open` goes from 0, closed, to 1. */
export function build3DDeckBoxMesh(tier: CardTier, open: number, selected = false): THREE.Group {
  const { metalness, roughness, boxColor, boxTrim } = tier;
  const side = paint(tier, boxColor);
  const trim = paint(tier, selected ? '#F59E0B' : boxTrim, {
    metalness: Math.min(0.95, metalness + 0.2),
    roughness: Math.max(0.12, roughness - 0.1),
  });
  const cover = paint(tier, '#FFFFFF', { map: getTierBackAndBoxTextures(tier), metalness: metalness * 0.55 });
  const { width, height, depth } = BOX;
  // The third material belongs to the top, which comes into view when the lid lifts.
  const body = new THREE.Mesh(box(width, height, depth, 0.02), [trim, trim, side, trim, cover, cover]);
  body.userData.cardItemId = tier.id;

  const lid = new THREE.Mesh(box(width * 0.98, LID, depth, 0.02), trim);
  // The lid is moved forward by half the depth inside its hinge, so the group turns about the rear
  // top edge and not about the lid's middle. Fully open it swings back 0.72 of a half turn, about
  // 130 degrees.
  lid.position.set(0, LID / 2, depth / 2);
  const hinge = new THREE.Group();
  hinge.position.set(0, height / 2, -depth / 2);
  hinge.rotation.x = -open * 0.72 * Math.PI;
  hinge.add(lid);

  // Polished, it would mirror the window at so flat an angle that nothing is left of its colour.
  const satin = trim.clone();
  // Changed on a clone, because the body and lid share `trim` and have to keep their polish.
  satin.roughness = Math.max(0.5, trim.roughness);
  const pedestal = new THREE.Mesh(cylinder(0.95, 1.08, 0.14, 64), satin);
  pedestal.position.y = -height / 2 - 0.18;

  const group = new THREE.Group();
  group.userData.cardItemId = tier.id;
  group.add(body, hinge, pedestal);
  // With the box all but closed the five cards are not built at all.
  if (open > 0.02) group.add(...fan(tier, open));
  return group;
}

export const kvCardModels = {
  tiers: CARD_TIERS_3D,
  specials: SPECIAL_CARDS_3D,
  card: build3DCardMesh,
  deck: build3DDeckBoxMesh,
  back: getTierBackAndBoxTextures,
  front: getSpecialCardFrontTexture,
};
