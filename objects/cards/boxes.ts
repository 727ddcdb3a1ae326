/*
 * Builds one deck's card box from simple solids, with the pack of cards inside. drawBox picks the
 * entry in BOXES that matches the look, paints the shared materials, adds them and two helpers to
 * the workshop, and hands the lot to that entry's build. Build returns two lists of pieces, one
 * for the bottom and one for the lid, modelled where they sit when the box is closed. Straps,
 * posts and columns that run past the seam are therefore made in two lengths. drawBox then groups
 * the lists and returns the box together with its lid and pack, which the caller moves on its own.
 */
import type { Material, Mesh, Object3D } from 'three';
import type { ObjectOptions } from '../contract';
import { cloth, dimples, marble, wood } from '../kit/surfaces';
import type { Finish, Point, Workshop } from '../kit/workshop';
import { drawEmblem, readable } from './back';
import type { BoxMaterial, CardLook } from './models';
import { burnish, CARD_HEIGHT, CARD_WIDTH, polish, print } from './print';

/**
 * The box is 0.3 wider and higher than a card, which leaves a margin of 0.15 on each side of a
 * printed front.
 */
const [WIDTH, HEIGHT, DEPTH] = [CARD_WIDTH + 0.3, CARD_HEIGHT + 0.3, 0.92];
/** Where the lid begins. */
const SEAM = HEIGHT * 0.62;
/**
 * The box is centred on z = 0, so the front lies at 0.46 and the back at -0.46. Whatever decorates
 * the front adds a small amount to this, to stay clear of the cover.
 */
const FRONT = DEPTH / 2;

/**
 * The workshop's tools plus what drawBox prepares for one deck. The builders take from it only
 * what they need.
 */
interface BoxShop extends Workshop {
  look: CardLook;
  /**
   * Shared by both halves and by the beads of the metal box, so a change to it shows on all of
   * them.
   */
  cover: Material;
  trim: Material;
  /** Real gold and brass, whatever the deck's colours. */
  gold: Material;
  /** The deck's own back, as printed on its cards. */
  back: Material;
  /** The emblem in the given colour, cut out and lying on the front. */
  figure(colour: string, size: number, at: Point, finish?: Finish): Mesh;
  /** Two halves that meet at the seam. */
  halves(soft: number): [bottom: Mesh, lid: Mesh];
}

/**
 * A flat list of pieces, all in the coordinates of the whole box; drawBox wraps each list in one
 * group.
 */
type Half = Object3D[];

/**
 * Expects one leading character and then hexadecimal digits: '#ff8000' gives 0xff8000. Other text
 * gives NaN or a wrong colour without an error.
 */
const number = (text: string) => Number.parseInt(text.slice(1), 16);

/** A part of the printed front between two heights, in its place. */
function printedFront({ THREE, mesh, back }: BoxShop, from: number, to: number): Mesh {
  // The plane covers only the asked stretch, so the picture must be cut to match instead of being
  // squeezed into it.
  const geometry = new THREE.PlaneGeometry(CARD_WIDTH, to - from);
  const { uv } = geometry.attributes;
  const foot = (HEIGHT - CARD_HEIGHT) / 2;
  // A plane has four corners, the upper two first. Each height is turned into a share of the card:
  // 0.15, where the card's foot is, gives 0, and HEIGHT - 0.15 gives 1. Two pieces cut at the seam
  // therefore continue one picture.
  for (let at = 0; at < 4; at++) uv!.setY(at, ((at < 2 ? to : from) - foot) / CARD_HEIGHT);
  return mesh(geometry, back, [0, (from + to) / 2, FRONT + 0.012]);
}

/**
 * Its metal value also matters to figure, which burnishes and polishes an emblem only when the
 * finish has one.
 */
const GOLD: Finish = { rough: 0.26, metal: 0.9, coat: 0.3, print: true };

/** What each material is made into, beside its finish. */
const BOXES: Record<BoxMaterial, { finish: Finish; build(shop: BoxShop): [bottom: Half, lid: Half] }> = {
  /** A folded carton, printed all over, with a notch for the thumb. */
  board: {
    finish: { rough: 0.72 },
    build(shop) {
      const { halves, mesh, paint, THREE } = shop;
      const [bottom, lid] = halves(0.02);
      const foot = (HEIGHT - CARD_HEIGHT) / 2;
      // Starting at half a turn and running for another half gives the lower half of a disc.
      // Placed at the top edge, it hangs down into the front like a cut-out, and it lies 0.002
      // before the print so that it stays visible.
      const notch = mesh(
        new THREE.CircleGeometry(0.34, 24, Math.PI, Math.PI),
        paint(0xfff8e8, { rough: 0.8 }),
        [0, HEIGHT, FRONT + 0.014],
      );
      // The print stops 0.01 short of the seam on either side, so a thin line of the cover marks
      // where the lid begins.
      return [
        [bottom, printedFront(shop, foot, SEAM - 0.01)],
        [lid, printedFront(shop, SEAM + 0.01, HEIGHT - foot), notch],
      ];
    },
  },
  /** Bound like a book: a paper label, and a ribbon to pull. */
  cloth: {
    finish: { rough: 0.95, surface: cloth },
    build({ halves, look, mesh, block, figure, paint, trim, stitches, brick }) {
      const [bottom, lid] = halves(0.06);
      const thread = paint(0xfff6e3, { rough: 0.9 });
      // Called once for each half, as one strip across the seam would stay behind when the lid
      // rises.
      const ribbon = (from: number, to: number) =>
        mesh(brick(0.26, to - from, 0.02), trim, [-1.1, from, FRONT]);
      // An open path: down the left side, along the foot and up the right side. Its four points
      // give three runs of stitches below, and the lid closes the frame with a run of its own.
      const edge: Point[] = [
        [-0.92, SEAM - 0.12, FRONT + 0.01],
        [-0.92, 0.14, FRONT + 0.01],
        [1.25, 0.14, FRONT + 0.01],
        [1.25, SEAM - 0.12, FRONT + 0.01],
      ];
      const label = mesh(block(1.6, 1.66, 0.03, 0.01), paint(number(look.paper), { rough: 0.8 }), [
        -0.2,
        0.36,
        FRONT,
      ]);
      return [
        [
          bottom,
          ribbon(0, SEAM),
          label,
          figure(readable(look, look.paper), 1.3, [0, 1.19, FRONT + 0.02], { rough: 0.8 }),
          ...[0, 1, 2].map((at) => stitches([edge[at]!, edge[at + 1]!], thread, [0, 0, 1], 0.11)),
        ],
        [
          lid,
          ribbon(SEAM, HEIGHT),
          mesh(brick(0.26, 0.34, 0.02), trim, [-1.1, HEIGHT - 0.03, FRONT - 0.08], [0.5, 0, 0.12]),
          stitches(
            [
              [-0.92, SEAM + 0.12, FRONT + 0.01],
              [1.25, SEAM + 0.12, FRONT + 0.01],
            ],
            thread,
            [0, 0, 1],
            0.11,
          ),
        ],
      ];
    },
  },
  /** A small trunk with two buckled straps. */
  leather: {
    finish: { rough: 0.46, coat: 0.2, relief: dimples },
    build({ halves, look, mesh, brick, ring, figure, paint, gold }) {
      const [bottom, lid] = halves(0.13);
      const hide = paint(number(look.primary), { rough: 0.5, relief: dimples });
      // Darkens the deck's main colour in place to 45 per cent, so that straps and handle stand
      // out from a cover painted in that same colour.
      hide.color.multiplyScalar(0.45);
      // Two straps for the given stretch; bottom and lid use the same x values, so the lengths
      // line up when the box is shut.
      const straps = (from: number, to: number) =>
        [-0.98, 0.98].map((x) => mesh(brick(0.3, to - from, 0.05), hide, [x, from, FRONT + 0.01]));
      // Each buckle is a ring stretched to 1.25 times its width with a pin across it. They sit
      // wholly below the seam and so belong to the bottom.
      const buckles = [-0.98, 0.98].flatMap((x) => [
        mesh(ring(0.17, 0.034).scale(1.25, 1, 1), gold, [x, SEAM - 0.5, FRONT + 0.08]),
        mesh(brick(0.05, 0.3, 0.04), gold, [x, SEAM - 0.6, FRONT + 0.08]),
      ]);
      return [
        [bottom, ...straps(0.1, SEAM), ...buckles, figure(look.accent, 1.35, [0, 1.2, FRONT + 0.016], GOLD)],
        [lid, ...straps(SEAM, HEIGHT - 0.1), mesh(ring(0.34, 0.05, Math.PI), hide, [0, HEIGHT - 0.02, 0])],
      ];
    },
  },
  /** A casket with brass corners and a clasp. */
  wood: {
    finish: { rough: 0.45, coat: 0.4, surface: wood },
    build({ halves, look, mesh, block, figure, pole, paint, bar, gold }) {
      const [bottom, lid] = halves(0.035);
      // Two plates form an L, with x as -1 or 1 for the side. Both reach 0.02 past the edge: 0.23
      // - 0.21 for the lying one and 0.08 - 0.06 for the upright one. At the top the upright
      // plate, 0.46 high against 0.16, drops by the difference of 0.3, so that both end at the
      // same height.
      const corner = (x: number, y: number) => [
        mesh(block(0.46, 0.16, 0.06, 0.02), gold, [x * (WIDTH / 2 - 0.21), y, FRONT - 0.01]),
        mesh(block(0.16, 0.46, 0.06, 0.02), gold, [
          x * (WIDTH / 2 - 0.06),
          y > 1 ? y - 0.3 : y,
          FRONT - 0.01,
        ]),
      ];
      // It starts 0.3 below the seam and is 0.5 high, so it overlaps the lid by 0.2. As a piece of
      // the bottom it stays put when the lid is lifted.
      const clasp = mesh(block(0.34, 0.5, 0.09, 0.03), gold, [0, SEAM - 0.3, FRONT - 0.02]);
      // The quarter turn lays the short pole on its side, so its round end faces the viewer as a
      // dark keyhole.
      const hole = mesh(
        pole(0.05, 0.02),
        paint(0x1a1008),
        [0, SEAM - 0.12, FRONT + 0.07],
        [Math.PI / 2, 0, 0],
      );
      const hinges = [-0.8, 0.8].map((x) =>
        bar(gold, [x - 0.25, SEAM, -FRONT], [x + 0.25, SEAM, -FRONT], 0.07),
      );
      return [
        [
          bottom,
          ...hinges,
          ...corner(-1, -0.02),
          ...corner(1, -0.02),
          clasp,
          hole,
          figure(look.accent, 1.5, [0, 1.05, FRONT + 0.01], GOLD),
        ],
        [lid, ...corner(-1, HEIGHT - 0.14), ...corner(1, HEIGHT - 0.14)],
      ];
    },
  },
  /** A pressed tin: round corners, beaded rims, and a medal riveted on. */
  metal: {
    finish: { rough: 0.32, metal: 0.85, coat: 0.25, print: true },
    build(shop) {
      const { halves, look, mesh, slab, rounded, figure, pole, ball, trim, cover, own, THREE } = shop;
      const [bottom, lid] = halves(0.2);
      // One unlit, see-through layer laid over the front of both halves. It writes no depth, so it
      // can't hide what is drawn later behind it.
      const sheen = own(
        new THREE.MeshBasicMaterial({
          map: print(shop, 128, 128, (ink) => burnish(ink, 128, true)),
          transparent: true,
          depthWrite: false,
          opacity: 0.75,
        }),
      );
      const polished = (from: number, to: number) =>
        mesh(new THREE.PlaneGeometry(WIDTH - 0.42, to - from), sheen, [0, (from + to) / 2, FRONT + 0.004]);
      // A rim slightly larger than the body, in the cover's own material, so that it reads as a
      // fold in the same sheet of metal.
      const bead = (y: number) =>
        mesh(slab(rounded(WIDTH + 0.05, DEPTH + 0.05, 0.32), 0.09, 0.04), cover, [0, y, 0]);
      const disc = mesh(pole(0.92, 0.05, 0.86, 48), trim, [0, 1.2, FRONT - 0.01], [Math.PI / 2, 0, 0]);
      const rivets = [-1, 1].flatMap((x) =>
        [0.42, 1.98].map((y) => mesh(ball(0.06, 12), trim, [x * 1.08, y, FRONT])),
      );
      return [
        [
          bottom,
          polished(0.23, SEAM - 0.22),
          bead(0.12),
          bead(SEAM - 0.2),
          disc,
          ...rivets,
          figure(readable(look, look.accent), 1.2, [0, 1.2, FRONT + 0.05], { rough: 0.5 }),
        ],
        [
          lid,
          polished(SEAM + 0.21, HEIGHT - 0.56),
          bead(SEAM + 0.1),
          bead(HEIGHT - 0.36),
          bead(HEIGHT - 0.54),
        ],
      ];
    },
  },
  /** A polished block, lined with gold, on four small feet. */
  stone: {
    finish: { rough: 0.2, coat: 0.6, surface: marble, print: true },
    build(shop) {
      const { halves, look, mesh, brick, ball, figure, gold } = shop;
      const [bottom, lid] = halves(0.09);
      // A stone without a sign is cut in facets, like its cards.
      const facets = (from: number, to: number) =>
        look.emblem === 'blank' ? [printedFront(shop, from, to)] : [];
      // The band is 0.03 larger than the box both ways and so stands out by 0.015 all round. The
      // heights below leave the facets room between the bands: the lowest ends at 0.26 and the
      // facet starts at 0.3.
      const inlay = (y: number) => mesh(brick(WIDTH + 0.03, 0.06, DEPTH + 0.03), gold, [0, y, 0]);
      const feet = [-1, 1].flatMap((x) =>
        [-1, 1].map((z) => mesh(ball(0.11, 14), gold, [x * 1.2, 0, z * 0.3])),
      );
      return [
        [
          bottom,
          ...facets(0.3, SEAM - 0.04),
          inlay(0.2),
          ...feet,
          figure(look.accent, 1.55, [0, 1.24, FRONT + 0.008], GOLD),
        ],
        [lid, ...facets(SEAM + 0.12, HEIGHT - 0.26), inlay(SEAM + 0.04), inlay(HEIGHT - 0.24)],
      ];
    },
  },
  /** A case that hides nothing: the pack stands in it, framed in metal. */
  glass: {
    finish: { rough: 0.06, coat: 1, opacity: 0.2 },
    build(shop) {
      const { halves, mesh, brick, trim } = shop;
      const [bottom, lid] = halves(0.02);
      // Four corner posts for one stretch, called below and above the seam so that the frame opens
      // with the lid.
      const posts = (from: number, to: number) =>
        [-1, 1].flatMap((x) =>
          [-1, 1].map((z) => mesh(brick(0.09, to - from, 0.09), trim, [(x * WIDTH) / 2, from, z * FRONT])),
        );
      // Four bars around the box at one height. A bar is 0.07 high, which is why the upper ones
      // start at SEAM - 0.07 and HEIGHT - 0.07: they end flush with the edge.
      const rims = (y: number) => [
        ...[-1, 1].map((z) => mesh(brick(WIDTH, 0.07, 0.09), trim, [0, y, z * FRONT])),
        ...[-1, 1].map((x) => mesh(brick(0.09, 0.07, DEPTH), trim, [(x * WIDTH) / 2, y, 0])),
      ];
      return [
        [bottom, ...posts(0, SEAM), ...rims(0), ...rims(SEAM - 0.07)],
        [lid, ...posts(SEAM, HEIGHT), ...rims(HEIGHT - 0.07)],
      ];
    },
  },
  /** Twenty coats, gold leaf, and a cord that keeps it shut. */
  lacquer: {
    finish: { rough: 0.12, coat: 1, print: true },
    build({ halves, look, mesh, slab, rounded, figure, ball, bar, pole, paint, gold, random }) {
      const [bottom, lid] = halves(0.1);
      const cord = paint(number(look.paper), { rough: 0.85 });
      const loop = mesh(slab(rounded(WIDTH + 0.08, DEPTH + 0.08, 0.14), 0.08, 0.035), cord, [
        0,
        SEAM - 0.14,
        0,
      ]);
      // Two strands leave the same knot and spread as they fall, since only their lower ends are
      // multiplied by x. Each ends in a tassel that narrows.
      const tassel = [-0.07, 0.09].flatMap((x) => [
        bar(cord, [0, SEAM - 0.12, FRONT + 0.08], [x * 2.6, SEAM - 0.62, FRONT + 0.07], 0.026),
        mesh(pole(0.09, 0.32, 0.045, 12), cord, [x * 2.7, SEAM - 0.92, FRONT + 0.07]),
      ]);
      // Gold dust, thicker towards the top.
      const dust = Array.from({ length: 46 }, () => {
        // A power below 1 pushes the values up: 0.5 becomes about 0.66. The result stays between 0
        // and 1, so each grain keeps 0.12 away from the seam and from the top.
        const up = random() ** 0.6;
        return mesh(ball(0.012 + random() * 0.022, 6).scale(1, 1, 0.3), gold, [
          (random() - 0.5) * (WIDTH - 0.3),
          SEAM + 0.12 + up * (HEIGHT - SEAM - 0.24),
          FRONT + 0.002,
        ]);
      });
      return [
        [
          bottom,
          loop,
          mesh(ball(0.12, 14), cord, [0, SEAM - 0.1, FRONT + 0.06]),
          ...tassel,
          figure(look.accent, 1.3, [0, 0.74, FRONT + 0.012], GOLD),
        ],
        [lid, ...dust],
      ];
    },
  },
  /** Where a dragon sleeps on its gold: a plinth, columns, rubies around the seal, horns on the lid. */
  throne: {
    finish: { rough: 0.16, coat: 1, print: true },
    build({ halves, look, mesh, brick, ball, ring, pole, tube, figure, paint, gold }) {
      const [bottom, lid] = halves(0.05);
      const ruby = paint(0xd8112c, { rough: 0.08, coat: 1, glow: 0.35, print: true });
      // The parameter over is the total extra width, half of it on each side. The two lowest bands
      // stack, the first ending at 0.14 where the second begins, and the narrower one makes a
      // step.
      const band = (y: number, high: number, over: number) =>
        mesh(brick(WIDTH + over, high, DEPTH + over), gold, [0, y, 0]);
      const columns = (from: number, to: number) =>
        [-1, 1].flatMap((x) =>
          [-1, 1].map((z) => mesh(pole(0.085, to - from), gold, [(x * WIDTH) / 2, from, z * FRONT])),
        );
      // The ring, the jewels and the emblem share this centre, so they must move together.
      const middle = 1.32;
      const jewels = Array.from({ length: 12 }, (_, index) => {
        // Sine for x and cosine for y start the circle at the top and run clockwise. The radius of
        // 0.93 is that of the gold ring, so the stones sit on it.
        const angle = (index / 12) * Math.PI * 2;
        const at: Point = [Math.sin(angle) * 0.93, middle + Math.cos(angle) * 0.93, FRONT + 0.06];
        // The remainder is 0 for stones 0, 3, 6 and 9, which makes the top, right, bottom and left
        // ones the large ones.
        return mesh(ball(index % 3 ? 0.05 : 0.09, 14), ruby, at);
      });
      // The factor x mirrors one curve to both sides. It swings out to 1.5, then bends back in to
      // 1.28 while it thins to a point.
      const horns = [-1, 1].map((x) =>
        mesh(
          tube(
            [
              [x * 1.05, HEIGHT, 0],
              [x * 1.42, HEIGHT + 0.2, 0],
              [x * 1.5, HEIGHT + 0.52, 0],
              [x * 1.28, HEIGHT + 0.86, 0],
            ],
            0.13,
            12,
            0.015,
          ),
          gold,
        ),
      );
      // Five spikes, highest in the middle: 0.62 at 0, 0.49 at 1 and 0.36 at 2 steps away.
      const crest = [-2, -1, 0, 1, 2].map((x) =>
        mesh(pole(0.13, 0.62 - Math.abs(x) * 0.13, 0.01, 6), gold, [x * 0.36, HEIGHT + 0.04, 0]),
      );
      return [
        [
          bottom,
          band(-0.02, 0.16, 0.42),
          band(0.14, 0.1, 0.24),
          ...columns(0.2, SEAM),
          band(SEAM - 0.1, 0.08, 0.08),
          mesh(ring(0.93, 0.075), gold, [0, middle, FRONT + 0.01]),
          ...jewels,
          figure(look.accent, 1.42, [0, middle, FRONT + 0.012], GOLD),
        ],
        [
          lid,
          ...columns(SEAM, HEIGHT),
          band(SEAM + 0.03, 0.08, 0.08),
          band(HEIGHT - 0.06, 0.12, 0.2),
          ...horns,
          ...crest,
          ...[-0.62, 0, 0.62].map((x) =>
            mesh(ball(x ? 0.1 : 0.17, 16), ruby, [x, (SEAM + HEIGHT) / 2 + 0.02, FRONT + 0.02]),
          ),
        ],
      ];
    },
  },
};

/** A standing case in two halves; the pack in it comes along when the lid is lifted. */
export function drawBox(shop: Workshop, look: CardLook, back: Material, options: ObjectOptions) {
  const { mesh, block, paint, part, THREE } = shop;
  const { finish, build } = BOXES[look.box];
  // Returns the same type it is given, so that the result can be used on, as with the colour of
  // the cover.
  const gild = <M extends Material>(material: M) => polish(material, shop, options);
  const cover = paint(number(look.primary), finish);
  // Only a finish with metal is polished here. Multiplying by 1.5 brightens the deck's colour, and
  // a channel may then exceed 1.
  if (finish.metal) gild(cover).color.multiplyScalar(1.5);
  // Cloth gets a matt trim because it serves as ribbon; elsewhere the trim is metal, and the
  // polish below skips cloth for the same reason.
  const trim = paint(
    number(look.accent),
    look.box === 'cloth' ? { rough: 0.7 } : { rough: 0.3, metal: 0.8, coat: 0.2, print: true },
  );
  if (look.box !== 'cloth') gild(trim);

  const figure: BoxShop['figure'] = (colour, size, at, more = {}) => {
    // The emblem is drawn around the origin, hence the shift to the middle of the picture; 248 of
    // 256 pixels leaves a margin of 4 on each side. The shift is undone first, so that burnish
    // works from the corner again.
    const map = print(shop, 256, 256, (ink) => {
      ink.save();
      ink.translate(128, 128);
      drawEmblem(ink, look, 248, colour);
      ink.restore();
      if (more.metal) burnish(ink, 256);
    });
    // White leaves the colours of the picture as they are, since the two are multiplied. Every
    // call makes a picture and a material of its own.
    const material = paint(0xffffff, { ...more, map });
    if (more.metal) gild(material);
    // Without this the empty part of the picture would cover the box as a square.
    material.transparent = true;
    return mesh(new THREE.PlaneGeometry(size, size), material, at);
  };
  const halves: BoxShop['halves'] = (soft) => [
    mesh(block(WIDTH, SEAM, DEPTH, soft), cover),
    mesh(block(WIDTH, HEIGHT - SEAM, DEPTH, soft), cover, [0, SEAM, 0]),
  ];
  const gold = gild(paint(0xf6bf55, GOLD));
  // The spread copies only the shop's own properties, so its tools have to work when taken off the
  // object, as the builders do with them.
  const tools: BoxShop = { ...shop, look, cover, trim, gold, back, figure, halves };
  const [bottom, lid] = build(tools);
  // A solid block stands for all the cards, with the deck's back on a plane 0.004 before it. At
  // 0.34 less than the box's depth it leaves 0.17 free in front and behind.
  const pack = part(
    'Paquet',
    mesh(block(CARD_WIDTH, CARD_HEIGHT * 0.98, DEPTH - 0.34, 0.03), paint(0xfff8e8, { rough: 0.8 })),
    mesh(new THREE.PlaneGeometry(CARD_WIDTH, CARD_HEIGHT * 0.98), back, [
      0,
      CARD_HEIGHT * 0.49,
      (DEPTH - 0.34) / 2 + 0.004,
    ]),
  );
  pack.position.y = 0.12;
  // The group's origin stays at the foot of the box, so position 0 means closed and a rotation
  // turns the lid around that foot. The pack hangs in the bottom group and doesn't follow the lid
  // unless the caller moves both.
  const top = part('Couvercle', ...lid);
  return { box: part('Coffret', part('Boîte', ...bottom, pack), top), lid: top, pack };
}
