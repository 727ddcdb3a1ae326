/*
 * Draws twelve portraits as strings of SVG markup and joins them into one atlas. A drawing is
 * built by adding strings, and what comes later paints over what came before, so the order of the
 * terms is the order of the layers: usually shoulders, ears, head, face, then hats and other
 * extras. The small helpers keep eyes, smiles and bow ties alike across the heads. Each head
 * leaves its background open, since the ground colour is added only when the atlas is put
 * together.
 */
import { circle, type Drawing, grid, line, mirrored, oval, place, rect, shape, star, times } from './draw';
import { BRASS, BRICK, DARK, HALO, INK, LAMP, PAPER, RED, WALNUT } from './palette';
import { robotHead } from './robot';

/** The players who would rather be an animal: heads on a 200-unit square, all about the same upright axis. */
const AXIS = 100;

/**
 * Describe the left half, or a piece that touches the axis; the other side comes from the mirror
 * at 100.
 */
const both = (drawing: Drawing): Drawing => mirrored(AXIS, drawing);
const body = (colour: string): Drawing => shape('M16 200C18 166 54 154 100 154S182 166 184 200Z', colour);
/**
 * The glint sits up and to the right by 0.35 of the radius. For eye(78, 96, 6) it lands at 80.1,
 * 93.9 with a radius of 1.92.
 */
const eye = (x: number, y: number, radius = 6.5): Drawing =>
  circle(x, y, radius, DARK) + circle(x + radius * 0.35, y - radius * 0.35, radius * 0.32, '#fff');
/**
 * Not done with both, which would flip the glint of the second eye: here the light falls from the
 * same side on each. An x of 78 puts the other eye at 122, and a missing radius falls through to
 * the default of eye.
 */
const eyes = (x: number, y: number, radius?: number): Drawing =>
  eye(x, y, radius) + eye(2 * AXIS - x, y, radius);
/**
 * Without a fill, whatever was drawn before stays visible inside the ring.
 */
const ring = (x: number, y: number, radius: number, colour: string, width: number, fill = 'none'): Drawing =>
  `<circle cx="${x}" cy="${y}" r="${radius}" fill="${fill}" stroke="${colour}" stroke-width="${width}"/>`;
/**
 * Two arcs meet on the axis at the given height. The curve only goes halfway to its control point,
 * so muzzleSmile(121) is lowest at 124.5.
 */
const muzzleSmile = (y: number): Drawing =>
  line(`M88 ${y}Q94 ${y + 7} 100 ${y}Q106 ${y + 7} 112 ${y}`, DARK, 3.8);
/**
 * The knot comes last to cover the tips of the two wings, which meet at 100.
 */
const bowTie = (y: number, colour: string): Drawing =>
  both(shape(`M100 ${y}L78 ${y - 11}V${y + 11}Z`, colour, 4)) + circle(100, y, 6, colour);

/**
 * The single eye is on purpose a call of eye, not eyes: the right side gets a closed lid and a
 * brow from the last two lines.
 */
const fox: Drawing =
  body(INK) +
  both(shape('M40 26L52 92 94 62Z', '#E8742C', 6) + shape('M49 44L57 80 78 64Z', DARK, 3)) +
  shape('M100 156C66 150 36 120 42 88C48 64 74 54 100 54S152 64 158 88C164 120 134 150 100 156Z', '#E8742C') +
  both(shape('M41 94C62 94 84 112 100 156C66 150 38 124 41 94Z', PAPER)) +
  oval(100, 148, 9, 7, DARK) +
  eye(74, 100, 7) +
  line('M64 86Q74 80 84 87', DARK, 4) +
  line('M116 101Q126 93 136 101', DARK, 5) +
  line('M116 88Q127 84 137 92', DARK, 4);

/**
 * The head is drawn about its own origin, so place moves it to the middle of the tile and enlarges
 * it.
 */
const robot: Drawing = body('#1C6A58') + rect(84, 138, 32, 24, 6, BRASS) + place(100, 100, 1.16, robotHead);

/**
 * Shoulders, ears and head share one colour and merge into a single outline. The rims have a
 * radius of 16 about 78 and 122, so they end at 94 and 106, just where the bridge between them
 * starts and stops.
 */
const cat: Drawing =
  body('#3C4C8A') +
  both(shape('M46 32L50 92 90 62Z', '#3C4C8A', 8) + shape('M54 50L57 78 74 66Z', '#F6A58F', 3)) +
  oval(100, 100, 54, 47, '#3C4C8A') +
  oval(100, 118, 24, 18, '#DDE4F8') +
  eyes(78, 96, 6) +
  both(ring(78, 96, 16, LAMP, 5)) +
  line('M94 95Q100 91 106 95', LAMP, 5) +
  shape('M95 109H105L100 115Z', '#F6A58F', 3) +
  muzzleSmile(121) +
  both(line('M60 116L40 112M60 124L42 128', '#DDE4F8', 3)) +
  both(shape('M100 166C84 154 60 152 42 156V200H100Z', PAPER, 5, RED)) +
  both(line('M54 172Q74 168 90 176M54 186Q74 182 90 190', '#B9A98A', 3));

/**
 * Fourteen steps of a seventh of pi make a full turn. Tuft 0 sits at the top, at 100, 45, and tuft
 * 7 at the bottom, at 100, 139. They stand about 21 apart with a radius of 19, so they overlap,
 * and the disc that follows closes the middle.
 */
const lion: Drawing =
  body(INK) +
  shape('M84 152H116L100 196Z', PAPER) +
  times(14, (tuft) =>
    circle(
      Math.round(100 + 47 * Math.sin((tuft * Math.PI) / 7)),
      Math.round(92 - 47 * Math.cos((tuft * Math.PI) / 7)),
      19,
      BRICK[2],
    ),
  ) +
  circle(100, 92, 48, BRICK[2]) +
  both(circle(66, 58, 13, '#F0A545')) +
  oval(100, 96, 40, 42, '#F0A545') +
  oval(100, 116, 21, 16, HALO) +
  shape('M92 104H108L100 112Z', DARK, 4) +
  muzzleSmile(118) +
  eyes(83, 88) +
  ring(117, 88, 14, PAPER, 4.5) +
  line('M129 96Q140 120 132 156', PAPER, 2.8) +
  bowTie(162, RED);

/**
 * The white ring repeats the centre and radius of the blue disc. It has to follow the head so that
 * the rim runs in front of it, while the stars come before everything else.
 */
const dog: Drawing =
  star(28, 34, 7, HALO) +
  star(172, 44, 5, HALO) +
  circle(166, 18, 3, PAPER) +
  circle(40, 70, 3, PAPER) +
  body(PAPER) +
  rect(56, 150, 88, 20, 10, '#B9C4E6') +
  circle(100, 92, 70, '#5573C9') +
  both(shape('M58 66C38 66 34 96 44 122C54 124 64 112 66 92Z', '#7A4529', 4)) +
  oval(100, 94, 42, 45, PAPER) +
  shape('M100 50C132 50 144 74 141 96C136 112 116 112 108 98C100 84 106 66 100 50Z', '#C88B5A') +
  oval(100, 114, 20, 15, '#fff') +
  oval(100, 106, 9, 7, DARK) +
  muzzleSmile(117) +
  shape('M94 123H106V130A6 6 0 0 1 94 130Z', '#F08A6E') +
  eyes(83, 90) +
  ring(100, 92, 70, '#fff', 7) +
  line('M50 66A56 56 0 0 1 70 44', '#fff', 6) +
  shape('M100 178l9 10 -9 10 -9 -10Z', RED);

/**
 * The handle ends at 150, 156, about 18 from the centre of the lens. As the filled ring has a
 * radius of 19 and is drawn afterwards, it hides that end.
 */
const raccoon: Drawing =
  body('#6B4A2E') +
  shape('M82 152H118L100 186Z', PAPER) +
  both(circle(47, 68, 17, '#6E7690') + circle(46, 68, 9, DARK)) +
  shape('M100 152C68 152 40 126 44 98C48 70 72 60 100 60S152 70 156 98C160 126 132 152 100 152Z', '#98A0B8') +
  both(shape('M100 84C80 76 50 88 46 108C60 122 84 118 100 100Z', DARK) + circle(79, 100, 11, PAPER)) +
  eyes(80, 100, 6) +
  oval(100, 126, 21, 17, PAPER) +
  oval(100, 118, 8, 6, DARK) +
  muzzleSmile(127) +
  shape('M52 74C50 36 72 22 100 22S150 36 148 74Q100 54 52 74Z', '#B0763C') +
  line('M56 64Q100 44 144 64', BRICK[0], 8) +
  shape('M44 80Q100 50 156 80Q140 62 100 59T44 80Z', '#8A5526', 5) +
  line('M162 176L150 156', WALNUT, 9) +
  ring(142, 140, 19, BRASS, 6, '#DDF1F6');

/**
 * Feather rows alternate between three marks and two. The first starts at 76, 94 and 112, the
 * second at 85 and 103, shifted by 9; with marks 12 wide, both rows stay centred on 100.
 */
const owl: Drawing =
  body('#7A4529') +
  shape(
    'M100 30C146 30 154 66 152 104C150 138 130 156 100 156S50 138 48 104C46 66 54 30 100 30Z',
    '#7A4529',
  ) +
  both(shape('M56 62L48 40 78 50Z', '#7A4529', 4)) +
  both(circle(78, 96, 26, HALO) + ring(78, 96, 20, LAMP, 5, PAPER)) +
  eyes(80, 96, 9) +
  shape('M92 108H108L100 126Z', '#F0982A', 4) +
  times(3, (row) =>
    times(3 - (row % 2), (mark) =>
      line(`M${76 + mark * 18 + (row % 2) * 9} ${150 + row * 13}l6 6 6 -6`, HALO, 3.4),
    ),
  ) +
  shape('M100 12L168 38 100 64 32 38Z', INK, 4) +
  shape('M64 52V68Q100 84 136 68V52L100 66Z', INK) +
  line('M100 38L156 44V76', LAMP, 4) +
  circle(156, 80, 6, LAMP);

/**
 * Each pair is the centre of a plate: the path starts 17 above it and runs round a lozenge 32 wide
 * and 34 high. Joining with an empty string keeps the commas of an array out of the markup.
 */
const turtle: Drawing =
  circle(100, 132, 88, '#26815A') +
  [
    [100, 62],
    [42, 96],
    [158, 96],
    [30, 152],
    [170, 152],
  ]
    .map(([x, y]) => line(`M${x} ${y! - 17}l16 17 -16 17 -16 -17Z`, '#4FB286', 4.5))
    .join('') +
  shape('M70 200C70 176 76 160 100 160S130 176 130 200Z', '#6FBF94') +
  rect(84, 130, 32, 50, 12, '#6FBF94') +
  oval(100, 104, 50, 45, '#8FD3AE') +
  eyes(82, 108, 5.5) +
  both(ring(82, 108, 14, DARK, 4)) +
  line('M96 106Q100 103 104 106', DARK, 4) +
  both(line('M70 86Q82 78 92 87', '#fff', 7)) +
  shape('M60 130Q82 124 100 129Q118 124 140 130C138 160 118 184 100 192C82 184 62 160 60 130Z', '#fff') +
  line('M90 141Q100 148 110 141', DARK, 3.8);

/**
 * The twig and its leaves are left out of both and come last, so they lie over the muzzle on one
 * side only.
 */
const redPanda: Drawing =
  body('#4A2016') +
  both(circle(54, 60, 20, PAPER) + circle(56, 63, 12, '#4A2016')) +
  shape('M100 154C66 154 38 128 42 98C46 68 72 56 100 56S154 68 158 98C162 128 134 154 100 154Z', '#C2512C') +
  both(
    shape('M44 104C56 98 72 108 76 124C78 140 66 146 58 140C48 130 43 118 44 104Z', PAPER) +
      oval(78, 80, 12, 7, PAPER, -16),
  ) +
  oval(100, 126, 24, 19, PAPER) +
  oval(100, 116, 9, 7, DARK) +
  muzzleSmile(126) +
  eyes(78, 99, 7) +
  line('M112 136L164 118', '#2B8A62', 4) +
  shape('M138 128C142 108 160 102 172 104C168 120 154 130 138 128Z', '#51B288') +
  shape('M146 126C158 124 170 132 174 142C160 146 148 138 146 126Z', '#2F9062');

/**
 * An ear is drawn about its own foot at 0, 0 and then placed. Head and hat brim must follow,
 * because they cover the feet of the ears.
 */
const rabbit: Drawing =
  body('#2B8A62') +
  both(rect(60, 158, 13, 42, 5, '#1C6A4B') + circle(66.5, 166, 5, LAMP)) +
  both(place(76, 62, 1, oval(0, -26, 13, 38, PAPER) + oval(0, -24, 6, 26, '#F6A58F'), -12)) +
  oval(100, 108, 46, 45, PAPER) +
  both(circle(68, 122, 8, '#F6A58F')) +
  eyes(82, 106, 6.5) +
  shape('M95 116H105L100 122Z', '#E0705A', 3) +
  muzzleSmile(127) +
  rect(93, 133, 14, 11, 3, '#fff') +
  line('M100 133V143', '#C9BFA6', 2) +
  oval(100, 76, 66, 15, '#E9A62C') +
  shape('M62 74C62 46 76 40 100 40S138 46 138 74Q100 86 62 74Z', LAMP) +
  line('M62 70Q100 82 138 70', RED, 8) +
  shape('M126 66C128 44 142 38 156 40C154 58 142 68 126 66Z', '#51B288');

/**
 * The outer arms start closer to the axis than they end: an x of 20 begins at 72, one of 180 at
 * 128. They come before the head, which hides where they start. The suckers sit at 84 and 116, on
 * the two straight arms in front.
 */
const octopus: Drawing =
  [20, 56, 144, 180]
    .map((x) => line(`M${100 + (x - 100) * 0.35} 140Q${x} 150 ${x} 204`, '#D9573C', 22))
    .join('') +
  shape(
    'M100 52C148 52 158 88 152 116C148 142 128 160 100 160S52 142 48 116C42 88 52 52 100 52Z',
    '#E8694C',
  ) +
  line('M84 150V204M116 150V204', '#E8694C', 24) +
  [84, 116].map((x) => times(3, (cup) => circle(x, 164 + cup * 14, 4, '#F8B9A4'))).join('') +
  eyes(80, 106, 9) +
  both(circle(64, 124, 7, '#F8A48C')) +
  shape('M86 124H114C113 138 107 144 100 144S87 138 86 124Z', DARK, 3) +
  rect(64, 50, 72, 24, 6, '#fff') +
  circle(74, 36, 20, '#fff') +
  circle(126, 36, 20, '#fff') +
  circle(100, 27, 23, '#fff') +
  rect(66, 34, 68, 24, 4, '#fff') +
  line('M70 64H130', '#CBD5EC', 4);

/**
 * The hat comes last to cover the crown of the head; its band spans 38 to 49 and so reaches the
 * brim, which begins at 48.
 */
const penguin: Drawing =
  body(INK) +
  oval(100, 190, 42, 34, PAPER) +
  shape('M100 44C146 44 152 80 152 108C152 138 130 158 100 158S48 138 48 108C48 80 54 44 100 44Z', INK) +
  shape('M100 92C108 72 142 72 142 104C142 132 122 148 100 148S58 132 58 104C58 72 92 72 100 92Z', PAPER) +
  eyes(80, 102, 7) +
  shape('M86 114Q100 106 114 114L100 130Z', '#F0982A', 4) +
  both(circle(68, 120, 7, '#F6A58F')) +
  bowTie(164, RED) +
  rect(48, 48, 104, 12, 6, DARK) +
  rect(66, 6, 68, 48, 6, DARK) +
  rect(66, 38, 68, 11, 0, LAMP);

/**
 * The heads go into the atlas by position and without a name, so inserting or moving one shifts
 * those after it.
 */
const ANIMALS: [ground: string, head: Drawing][] = [
  ['#4FB286', fox],
  ['#F0B48A', robot],
  [LAMP, cat],
  ['#8FA6E8', lion],
  ['#1D2F6B', dog],
  ['#A9DDBF', raccoon],
  ['#5B8DEF', owl],
  [HALO, turtle],
  ['#BFD0F7', redPanda],
  ['#F08A6E', rabbit],
  ['#2B947A', octopus],
  ['#F0982A', penguin],
];

/**
 * The ground must come first in its tile, or it would paint over the head.
 */
export const ANIMAL_ATLAS = grid(
  4,
  200,
  ANIMALS.map(([ground, head]) => rect(0, 0, 200, 200, 0, ground) + head),
);
