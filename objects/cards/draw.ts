/*
 * Turns a deck's number and the settings into a scene: a studio view with box and cards, a wall of
 * cards, or three decks side by side. drawCards chooses the look and the scene and makes one
 * printer, which holds the card outline, the edge and the finish for all cards of that scene. The
 * printer first makes sheets, pictures with one or more cards on them, and then cuts solid cards
 * out of those sheets by index. Scenes that move return a tick, which eases their values towards
 * the current settings and places everything anew from them.
 */
import type { BufferGeometry, Group, Material, Object3D, Texture } from 'three';
import type { ModelSettings } from '../../shared/object-registry';
import type { ObjectOptions } from '../contract';
import type { Piece } from '../kit/furnishing';
import { cloth, marble, wood } from '../kit/surfaces';
import type { Finish, Point, Workshop } from '../kit/workshop';
import { drawBack, drawFoil, isFoiled } from './back';
import { drawBox } from './boxes';
import { DECK, drawFace, dressFace } from './face';
import { CARD } from './grounds';
import { CARDS, type CardLook, cardModel } from './models';
import { CARD_HEIGHT, CARD_WIDTH, PRINT, polish, print } from './print';

const THICK = 0.035;
/** Points across a card: seen alone, and as one of many. */
const [LARGE, SMALL] = [512, 256];

/**
 * The keys are the values of config.surface that get a stage. With another value the scene has
 * neither stage nor contact shadows.
 */
const SURFACES: Record<string, Finish & { colour: number }> = {
  obsidian: { colour: 0x0f1a48, surface: marble, rough: 0.6 },
  felt: { colour: 0x19604c, surface: cloth, rough: 0.95 },
  walnut: { colour: 0x7a4529, surface: wood, rough: 0.55 },
};

/**
 * Draws one card in the units of CARD, with the origin at the card's upper left corner; sheet
 * takes care of place and size.
 */
type Drawing = (ink: CanvasRenderingContext2D) => void;

/** Many small cards on one picture, so that a whole pack costs one upload. */
interface Sheet {
  material: Material;
  /** Printed over it. */
  finish?: Material;
  /**
   * Cells are counted from 0, row by row from the upper left, and this count is the index that
   * card expects.
   */
  columns: number;
  rows: number;
}

function sheet(shop: Workshop, drawings: Drawing[], columns: number, finish: Finish, across: number): Sheet {
  const rows = Math.ceil(drawings.length / columns);
  // The width of one card in pixels, across, sets the scale; the last row of the grid may stay
  // partly empty.
  const scale = across / CARD.width;
  const map = print(shop, across * columns, Math.round(CARD.height * scale) * rows, (ink) => {
    // The height of a card is rounded to whole pixels, so the vertical scale is taken from the
    // rounded value. Otherwise the error would add up from row to row and cards would slip out of
    // their cells.
    ink.scale(scale, Math.round(CARD.height * scale) / CARD.height);
    for (const [index, draw] of drawings.entries()) {
      // Shift and clip hold for one card only. Without the restore, the next shift would add to
      // this one and the clips would shrink to nothing.
      ink.save();
      ink.translate((index % columns) * CARD.width, Math.floor(index / columns) * CARD.height);
      ink.beginPath();
      ink.rect(0, 0, CARD.width, CARD.height);
      ink.clip();
      draw(ink);
      ink.restore();
    }
  });
  return { material: shop.paint(0xffffff, { ...finish, map }), columns, rows };
}

function createPrinter(shop: Workshop, options: ObjectOptions, config: ModelSettings) {
  const { THREE, mesh, paint, part, rounded } = shop;
  const outline = rounded(CARD_WIDTH, CARD_HEIGHT, 0.22);
  // Only what lies between the two printed sides.
  const body = new THREE.BufferGeometry();
  // Extruding gives both flat sides and the rim. Its second group is the rim, which comes last and
  // has no index, so everything from start on can be copied out.
  const solid = new THREE.ExtrudeGeometry(outline, { depth: THICK, bevelEnabled: false });
  const { start } = solid.groups[1]!;
  // The start counts vertices, while the arrays hold several numbers for each, hence the factor
  // itemSize: 3 for a position, 2 for a uv.
  for (const [name, { array, itemSize }] of Object.entries(solid.attributes))
    body.setAttribute(
      name,
      new THREE.Float32BufferAttribute(Array.from(array).slice(start * itemSize), itemSize),
    );
  // The extrusion runs from 0 to THICK; moving it back by half puts the middle of the card at z =
  // 0, where the two sides are placed around it.
  body.translate(0, 0, -THICK / 2);
  const edge = paint(0xf3e6c8, { rough: 0.8 });
  const finish: Finish = config.foilEnabled === false ? { rough: 0.85, print: true } : PRINT;

  // Points each vertex at its cell of the sheet, in place, and returns the same geometry. An edge
  // takes one single spot, the middle just above the card's lower border.
  const printOn = (geometry: BufferGeometry, { columns, rows }: Sheet, index: number, isEdge = false) => {
    const { position, uv } = geometry.attributes;
    for (let at = 0; at < position!.count; at++) {
      const u = isEdge ? 0.5 : position!.getX(at) / CARD_WIDTH + 0.5;
      const v = isEdge ? 0.01 : position!.getY(at) / CARD_HEIGHT + 0.5;
      // Rows count down from the top while v counts up from the bottom. With 8 columns and 7 rows,
      // card 9 lies in column 1 of row 1, and its middle gets u = 1.5 / 8 and v = 1 - 1.5 / 7.
      uv!.setXY(at, ((index % columns) + u) / columns, 1 - (Math.floor(index / columns) + 1 - v) / rows);
    }
    return geometry;
  };
  // Each call makes a new geometry, since the uv values differ from card to card.
  const side = (on: Sheet, index: number) => printOn(new THREE.ShapeGeometry(outline, 10), on, index);

  // A sheet with a single cell, from which face borrows the grid when the picture comes from the
  // application; the material is replaced there.
  const whole: Sheet = { material: edge, columns: 1, rows: 1 };

  return {
    /** The accent of the better decks is foil that mirrors the room. */
    back(look: CardLook, across = LARGE): Sheet {
      const foil = config.foilEnabled !== false;
      const made = sheet(shop, [(ink) => drawBack(ink, look, foil)], 1, finish, across);
      if (!foil || !isFoiled(look)) return made;
      const scale = across / CARD.width;
      const shine = print(shop, across, Math.round(CARD.height * scale), (ink) => {
        ink.scale(scale, scale);
        drawFoil(ink, look);
      });
      // These pixels are measures, not colours, so they must be read without a colour conversion.
      shine.encoding = shop.THREE.LinearEncoding;
      // One picture serves both maps, as three.js reads roughness from green and metalness from
      // blue. Both factors are 1 because they multiply the map. The material is changed in place,
      // so whatever else uses it, such as the box's pack, gets the foil too.
      Object.assign(made.material, { metalnessMap: shine, roughnessMap: shine, metalness: 1, roughness: 1 });
      polish(made.material, shop, options);
      return made;
    },
    sheet: (drawings: Drawing[], columns: number, across: number) =>
      sheet(shop, drawings, columns, finish, across),
    /** The application's own picture of a face, unless the player wants the model's engraving. */
    face(look: CardLook, rank: string, family: string, across = LARGE): Sheet {
      const { classicFaceTexture } = options;
      // A rank that isn't in DECK is drawn by drawFace and never asked of the application.
      const known = DECK.some(([name]) => name === rank);
      if (config.faceStyle === 'custom-3d' || !classicFaceTexture || !known) {
        return sheet(shop, [(ink) => drawFace(ink, look, rank, family)], 1, finish, across);
      }
      const map: Texture = classicFaceTexture(rank, family);
      const face = { ...whole, material: paint(0xffffff, { ...finish, map }) };
      if (config.faceStyle === 'classic-svg') return face;
      // In the remaining style the application's face keeps its place and the deck's ornament
      // comes as a second, see-through layer, which card lays over it.
      const dress = sheet(shop, [(ink) => dressFace(ink, look, rank, family)], 1, finish, across);
      dress.material.transparent = true;
      return { ...face, finish: dress.material };
    },
    /** Standing upright around its middle, its face towards +z. */
    card(front: Sheet, back: Sheet, index = 0, backIndex = 0): Group {
      // The front is pushed out by half the thickness, and the back is turned by half a turn so
      // that it looks the other way.
      const shown = mesh(side(front, index), front.material, [0, 0, THICK / 2]);
      const hidden = mesh(side(back, backIndex), back.material, [0, 0, -THICK / 2], [0, Math.PI, 0]);
      // Both sides on one picture: the edge takes its colour from the border there, and the card is drawn in one go.
      const core =
        front.material === back.material
          ? mesh(printOn(body.clone(), front, index, true), front.material)
          : mesh(body, edge);
      // The gap of 0.003 keeps the overlay from flickering against the face beneath it.
      const dress = front.finish ? [mesh(side(front, index), front.finish, [0, 0, THICK / 2 + 0.003])] : [];
      return part('', core, shown, hidden, ...dress);
    },
  };
}

type Printer = ReturnType<typeof createPrinter>;

/** Steps a value towards its goal so that it arrives softly, whatever the frame rate. */
const ease = (value: number, goal: number, step: number) =>
  value + (goal - value) * (1 - Math.exp(-6.5 * step));

/** The stage is as wide as what stands on it, and no deeper. */
const OVAL = 0.52;

function pedestal({ part, mesh, pole, ring, paint }: Workshop, config: ModelSettings): Object3D[] {
  const { colour: tint, ...finish } = SURFACES[String(config.surface)] ?? {};
  // An unknown surface has no tint, and the empty list lets callers spread the result without a
  // check.
  if (tint === undefined) return [];
  const brass = paint(0xf7b733, { rough: 0.35, metal: 0.7 });
  // The disc is 0.26 high and starts at -0.26, so its top is at y = 0, where boxes and cards
  // stand. The ring is flattened in y before it is laid down, as its y becomes the depth.
  return [
    part(
      '',
      mesh(pole(5.7, 0.26, 5.6, 96).scale(0.9, 1, OVAL), paint(tint, finish), [0, -0.26, 0]),
      mesh(ring(5.04, 0.034).scale(1, OVAL, 1), brass, [0, -0.03, 0], [Math.PI / 2, 0, 0]),
    ),
  ];
}

/**
 * Shadows are set object by object and aren't inherited, so the whole group has to be walked.
 */
const throwNoShadow = (card: Group) =>
  card.traverse((side) => {
    side.castShadow = false;
  });

/** The darkness under things that touch the ground, in the place and the turn of each. */
function contactShadows(shop: Workshop, spots: [at: Point, width: number, depth: number, turn: number][]) {
  const { THREE, mesh, own } = shop;
  const map = print(shop, 64, 64, (ink) => {
    const soft = ink.createRadialGradient(32, 32, 0, 32, 32, 32);
    for (const [at, dark] of [
      [0, 0.85],
      [0.45, 0.55],
      [0.75, 0.16],
      [1, 0],
    ] as const)
      soft.addColorStop(at, `rgba(3, 6, 20, ${dark})`);
    ink.fillStyle = soft;
    ink.fillRect(0, 0, 64, 64);
  });
  // All spots share this one picture and material. They write no depth, so overlapping shadows
  // blend instead of cutting into each other.
  const dark = own(new THREE.MeshBasicMaterial({ map, transparent: true, depthWrite: false }));
  return spots.map(([at, width, depth, turn]) => {
    // The plane itself is laid flat first, which leaves the mesh's own rotation free for the turn
    // around the vertical.
    const spot = mesh(new THREE.PlaneGeometry(width, depth).rotateX(-Math.PI / 2), dark, at, [0, turn, 0]);
    spot.receiveShadow = false;
    return spot;
  });
}

/** How a card of this size leans when it stands on its lower edge. */
const LEAN = -0.09;
/**
 * The height of a card's middle at which its lower edge touches the ground: leaning shortens the
 * upright half by the cosine.
 */
const standing = (scale: number) => (CARD_HEIGHT / 2) * scale * Math.cos(LEAN);

/** The back and the box are what one buys: they stand in front, one card of the pack shows its face beside them. */
function showStudio(
  shop: Workshop,
  printer: Printer,
  look: CardLook,
  config: ModelSettings,
  options: ObjectOptions,
): Piece {
  const back = printer.back(look);
  // The box receives the material of the cards' backs, so both show the same print and foil.
  const { box, lid, pack } = drawBox(shop, look, back.material, options);
  box.position.set(-3.05, 0, -0.3);
  box.rotation.y = 0.2;
  const [rank, family] = [String(config.cardRank), String(config.cardFamily)];
  const main = printer.card(printer.face(look, rank, family), back);
  main.name = main.userData.name = 'Carte';
  const first = printer.card(printer.face(look, 'king', 'hearts'), back);
  first.name = first.userData.name = 'Dos';
  const others = (
    [
      ['queen', 'clubs'],
      ['jack', 'diamonds'],
      ['10', 'spades'],
    ] as const
  ).map(([name, suit]) => printer.card(printer.face(look, name, suit, SMALL), back));
  const fan = shop.part('Éventail', ...others);
  // Their shadows would lie on the box, whose face is worth seeing too.
  for (const card of [main, first, ...others]) throwNoShadow(card);
  const [large, usual] = [1.18, 1.04];
  first.scale.setScalar(large);
  main.scale.setScalar(usual);
  // Places and turns repeat those of the box, the first and the main card, and have to be changed
  // with them. The slightly different heights keep overlapping planes from flickering.
  const shadows = shop.part(
    '',
    ...contactShadows(shop, [
      [[-3.05, 0.012, -0.3], 4.1, 2, 0.2],
      [[0.1, 0.016, 0.95], 3.8, 0.8, 0.06],
      [[2.95, 0.014, 0.2], 3.3, 0.8, -0.2],
    ]),
  );

  const state = { open: 0, flip: 0, fan: 1, apart: 0 };
  // Reads config anew at each call; tick replaces that variable, so the goals follow the latest
  // settings. The keys must be the same as in state.
  const goals = () => ({
    open: config.boxOpen ? 1 : 0,
    flip: config.cardFlipped ? 1 : 0,
    fan: config.fanned === false ? 0 : 1,
    apart: config.exploded ? 1 : 0,
  });
  // Starts at the goals, so the first picture is already at rest.
  Object.assign(state, goals());
  return {
    parts: [
      ...pedestal(shop, config),
      box,
      first,
      main,
      fan,
      ...(String(config.surface) in SURFACES ? [shadows] : []),
    ],
    reach: 4.4,
    tick({ config: now, step }) {
      config = now;
      const wanted = goals();
      for (const key of Object.keys(state) as (keyof typeof state)[])
        state[key] = ease(state[key], wanted[key], step);
      // Opened, the lid rises by 1.5 and tilts; taken apart, it rises by a further 2.4 and the
      // tilt fades out, so that the layers hang straight above each other.
      lid.position.y = state.open * 1.5 + state.apart * 2.4;
      lid.rotation.z = state.open * (1 - state.apart) * 0.16;
      // The 0.12 is the rest height from drawBox. The pack rises less than the lid in both cases
      // and so stays below it.
      pack.position.y = 0.12 + state.open * 0.6 + state.apart * 1.2;
      // A card that turns around leaves the ground.
      const lift = Math.sin(state.flip * Math.PI) * 0.4;
      first.position.set(0.1, standing(large) + lift, 0.95 + state.apart * 1.5);
      // Both cards turn together but half a turn apart, so one always ends on its back while the
      // other shows its face. The order YXZ leans the card before it is turned, which keeps its
      // lower edge level at every angle.
      first.rotation.set(LEAN, 0.06 + (1 - state.flip) * Math.PI, 0, 'YXZ');
      main.position.set(2.95, standing(usual) + lift, 0.2 + state.apart * 0.6);
      main.rotation.set(LEAN, -0.2 + state.flip * Math.PI, 0, 'YXZ');
      others.forEach((card, index) => {
        // The first card already leans a little, as the main card stands at the angle 0. With fan
        // at 0 all three stand straight behind one another, 0.07 apart.
        const turn = (index + 1) * 0.13 * state.fan;
        // They turn around a point below the pack, like cards held in a hand.
        card.position.set(
          2.9 + Math.sin(turn) * 3.1,
          Math.cos(turn) * 3.1 - 1.3,
          -0.1 - 0.07 * (index + 1) - index * state.apart * 0.75,
        );
        // The pack shows its other side, so that a face and the backs are always seen together.
        card.rotation.set(-0.06, -0.2 + (1 - state.flip) * Math.PI, -turn, 'ZYX');
      });
    },
  };
}

/** Rows of small cards; `flipped` turns them all around. */
function showWall(shop: Workshop, cards: Group[], columns: number, config: ModelSettings): Piece {
  // The first card is at the upper left. With 9 columns, x runs from -4.8 to 4.8; with 6 rows, the
  // lowest middle is at 0.6 * 1.62, or about 0.97.
  const rows = Math.ceil(cards.length / columns);
  const wall = shop.part('Cartes', ...cards);
  cards.forEach((card, index) => {
    throwNoShadow(card);
    card.scale.setScalar(0.42);
    card.position.set(
      ((index % columns) - (columns - 1) / 2) * 1.2,
      (rows - Math.floor(index / columns) - 0.4) * 1.62,
      0,
    );
  });
  // Taken from the settings at once, so a wall that starts flipped doesn't turn on arrival.
  let flip = config.deckAllFlipped ? 1 : 0;
  return {
    parts: [wall],
    reach: 4.4,
    tick({ config: now, step }) {
      flip = ease(flip, now.deckAllFlipped ? 1 : 0, step);
      for (const card of cards) card.rotation.y = flip * Math.PI;
    },
  };
}

function showCompared(
  shop: Workshop,
  printer: Printer,
  config: ModelSettings,
  options: ObjectOptions,
): Piece {
  const shown = [config.compareLeft, config.compareCenter, config.compareRight].map((number, index) => {
    const look = cardModel(Number(number));
    const back = printer.back(look, SMALL * 1.25);
    const { box } = drawBox(shop, look, back.material, options);
    box.userData.name = look.name;
    const card = printer.card(printer.face(look, 'ace', 'spades', SMALL), back);
    card.position.set(0.5, 1.55, 1.25);
    card.scale.setScalar(0.82);
    // Its back is what sets a deck apart.
    card.rotation.set(0.2, 0.2 + Math.PI, 0);
    // As a child of the box the card moves and turns with it, so its position counts from the foot
    // of the box.
    box.add(card);
    // The middle deck stands 0.6 further forward than the others, and the outer two turn inwards
    // by 0.24.
    const at: Point = [(index - 1) * 3.7, 0, index === 1 ? 0.3 : -0.3];
    box.position.set(...at);
    box.rotation.y = (1 - index) * 0.24;
    return box;
  });
  return { parts: [...pedestal(shop, config), ...shown], reach: 5 };
}

export function drawCards(
  shop: Workshop,
  number: number,
  config: ModelSettings,
  options: ObjectOptions,
): Piece {
  const look = cardModel(number);
  const printer = createPrinter(shop, options, config);
  switch (config.galleryMode) {
    case 'deck54': {
      const faces = DECK.map(
        ([rank, family]): Drawing =>
          (ink) =>
            drawFace(ink, look, rank, family),
      );
      // The back is added behind the last face, so its index is DECK.length. With 54 faces that is
      // column 6 of row 6, on a sheet of 7 rows.
      const pack = printer.sheet([...faces, (ink) => drawBack(ink, look)], 8, 160);
      // Front and back come from the same sheet, so each card needs only one material, edge
      // included. The 8 columns of the sheet have nothing to do with the 9 of the wall.
      const cards = DECK.map((_, index) => printer.card(pack, pack, index, DECK.length));
      return showWall(shop, cards, 9, config);
    }
    case 'matrix': {
      const backs = printer.sheet(
        CARDS.map(
          (model): Drawing =>
            (ink) =>
              drawBack(ink, model),
        ),
        10,
        160,
      );
      return showWall(
        shop,
        CARDS.map((_, index) => printer.card(backs, backs, index, index)),
        10,
        config,
      );
    }
    case 'compare':
      return showCompared(shop, printer, config, options);
    // Any other mode, or none at all, leads to the studio.
    default:
      return showStudio(shop, printer, look, config, options);
  }
}
