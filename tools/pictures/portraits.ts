/*
 * Draws twelve busts from a table of colours and layers and sets them in one atlas. `PEOPLE` holds
 * what differs from person to person; `portrait` adds the robe, neck, head, eyes and nose in a
 * fixed order. Coordinates are those of the court figures, which `portrait` shifts into a square
 * cell. The order of the entries decides which cell shows whom, so a new order changes the faces
 * that users of the atlas see.
 */
import { AXIS, eyes, nose, robe, smile } from './courts';
import { circle, type Drawing, grid, line, mirrored, oval, place, rect, shape, star, times } from './draw';
import { BRICK, DARK, HALO, INK, LAMP, PAPER, RED } from './palette';
import { SUITS, type Suit } from './suits';

/** People of the same families as the courts: one ground, one striking detail each. */
interface Person {
  ground: string;
  /**
   * A suit is borrowed here for its skin colours: `skin` for the head, `shade` for the neck, and
   * the whole of it for `nose`.
   */
  skin: Suit;
  robe: string;
  /** Hair that falls behind the head. */
  behind?: Drawing;
  /**
   * Painted over the robe and neck but under the head, so the chin stays in front of it.
   */
  collar?: Drawing;
  /** Hair and finery over the head; with `mask` it also covers the eyes. */
  over: Drawing;
  /**
   * Takes the place of the dark smile that is drawn when this is left out.
   */
  mouth?: Drawing;
}

const { hearts, diamonds, spades, clubs } = SUITS;

const earrings = (colour: string, radius = 8): Drawing => mirrored(AXIS, circle(101, 218, radius, colour));
/**
 * The lens around x = 126 with radius 13 ends at 139, where the bridge begins. The bridge spans
 * both sides by itself and so stays outside the mirroring.
 */
const glasses = (colour: string): Drawing =>
  mirrored(
    AXIS,
    `<circle cx="126" cy="192" r="13" fill="none" stroke="${colour}" stroke-width="4.6"/>${line('M113 190L104 187', colour, 4.6)}`,
  ) + line('M139 191Q144 188 149 191', colour, 4.6);
/**
 * The lower edge rises from y = 182 at the temples to 162 in the middle, which leaves the face
 * free under a fringe.
 */
const bowl = (colour: string): Drawing =>
  shape('M101 182V148Q101 118 144 118Q187 118 187 148V182Q182 164 144 162Q106 164 101 182Z', colour);

/**
 * Some details are computed. The flower's petals stand evenly around (187, 142) at a distance of
 * 11: petal 0 at (187, 131), petal 1 at (197.5, 138.6). Freckles 0, 1 and 2 fall at y = 208, 212
 * and 216. The five gems on the hood run from x = 108 to 180 in steps of 18, and their heights
 * come from the small list, highest in the middle at 134.
 */
const PEOPLE: Person[] = [
  {
    ground: '#F08A6E',
    skin: spades,
    robe: INK,
    over:
      shape(
        'M98 180L92 152 76 146 91 130 82 110 102 113 106 90 125 103 141 82 153 103 174 89 177 110 199 105 191 126 208 138 195 150 190 180Q186 164 177 160H111Q102 164 98 180Z',
        DARK,
      ) +
      rect(99, 150, 90, 14, 3, RED) +
      shape('M186 151L212 142 207 155 217 168 186 163Z', RED),
  },
  {
    ground: LAMP,
    skin: hearts,
    robe: RED,
    behind: mirrored(AXIS, circle(106, 132, 27, INK)),
    over: shape('M99 180Q97 124 144 122Q191 124 189 180Q144 146 99 180Z', PAPER) + earrings(PAPER, 9),
  },
  {
    ground: '#5B8DEF',
    skin: diamonds,
    robe: LAMP,
    over:
      bowl('#4A2818') +
      line('M99 192V166A45 54 0 0 1 189 166V192', PAPER, 9) +
      mirrored(AXIS, rect(87, 178, 20, 36, 9, RED)),
  },
  {
    ground: '#A9DDBF',
    skin: spades,
    robe: RED,
    behind: rect(86, 118, 116, 176, 46, DARK),
    over:
      shape('M100 196V150Q100 124 144 124Q188 124 188 150V196Q186 180 181 170H107Q102 180 100 196Z', DARK) +
      times(5, (petal) =>
        circle(
          +(187 + 11 * Math.sin((petal * 2 * Math.PI) / 5)).toFixed(1),
          +(142 - 11 * Math.cos((petal * 2 * Math.PI) / 5)).toFixed(1),
          8.5,
          PAPER,
        ),
      ) +
      circle(187, 142, 6, LAMP),
  },
  {
    ground: '#33437F',
    skin: diamonds,
    robe: BRICK[1],
    collar: shape('M110 262L144 312L178 262L196 274L144 346L92 274Z', LAMP),
    over:
      shape(
        'M98 184Q88 122 140 112Q196 106 194 160L190 184Q186 160 162 150Q136 172 108 168Q100 174 98 184Z',
        '#E6ECFA',
      ) +
      line('M102 172L186 206', DARK, 4.6) +
      circle(160, 194, 12.5, DARK),
  },
  {
    ground: '#8FA6E8',
    skin: clubs,
    robe: RED,
    behind: circle(AXIS, 164, 64, DARK),
    over:
      shape('M100 186Q100 142 144 142Q188 142 188 186Q176 164 144 164Q112 164 100 186Z', DARK) +
      line('M92 150Q144 110 196 150', LAMP, 12) +
      earrings(LAMP, 10),
  },
  {
    ground: HALO,
    skin: hearts,
    robe: INK,
    over:
      bowl(DARK) +
      shape('M94 156Q96 104 144 102Q192 104 194 156Z', '#2B8A62') +
      rect(140, 146, 82, 14, 7, '#1C6A4B') +
      shape('M144 114l11 13 -11 13 -11 -13Z', LAMP, 2),
  },
  {
    ground: '#2B947A',
    skin: diamonds,
    robe: PAPER,
    behind: shape(
      'M90 250C70 236 92 214 82 190C76 146 98 116 144 116S212 146 206 190C196 214 218 236 198 250Q186 258 176 246H112Q102 258 90 250Z',
      '#5B8DEF',
    ),
    collar: line('M56 296Q144 268 232 296M44 318Q144 290 244 318M40 340Q144 312 248 340', INK, 7),
    over:
      shape('M100 194V152Q104 124 144 124Q188 124 188 194Q182 164 152 146Q130 174 102 178Z', '#5B8DEF') +
      earrings(LAMP),
  },
  {
    ground: '#F0B48A',
    skin: hearts,
    robe: '#1F7D55',
    mouth: shape('M128 219H160C158 233 152 238 144 238S130 233 128 219Z', '#fff', 3, DARK),
    over:
      [
        [106, 152, 16],
        [114, 132, 18],
        [134, 120, 19],
        [156, 120, 19],
        [175, 133, 18],
        [182, 153, 16],
        [144, 140, 24],
      ]
        .map(([x, y, radius]) => circle(x!, y!, radius!, DARK))
        .join('') +
      mirrored(AXIS, rect(109, 180, 32, 23, 9, DARK)) +
      line('M102 184H186', LAMP, 5),
  },
  {
    ground: '#BFD0F7',
    skin: spades,
    robe: '#2B8A62',
    behind: mirrored(AXIS, oval(82, 206, 19, 44, '#B5482A', 14) + circle(94, 164, 9, LAMP)),
    over:
      shape(
        'M99 194V150Q101 118 144 118Q187 118 189 150V194Q184 177 166 172Q146 160 144 138Q142 160 122 172Q104 177 99 194Z',
        '#B5482A',
      ) +
      star(164, 211, 8.5, RED, 2) +
      [118, 126, 122]
        .map((x, freckle) => circle(x, 208 + (freckle % 2 ? 4 : freckle * 4), 1.9, '#B9714A'))
        .join(''),
  },
  {
    ground: '#4FB286',
    skin: clubs,
    robe: PAPER,
    mouth: smile(DARK),
    over:
      shape('M104 196V206A40 44 0 0 0 184 206V196Q170 212 144 211Q118 212 104 196Z', '#EDEBE6') +
      smile(DARK) +
      glasses(LAMP),
  },
  {
    ground: '#D98A5C',
    skin: diamonds,
    robe: '#33437F',
    collar: shape('M104 244Q58 264 50 300Q144 336 238 300Q230 264 184 244Z', INK),
    over:
      shape(
        'M144 116C94 116 88 160 88 202C88 254 106 282 144 282S200 254 200 202C200 160 194 116 144 116ZM144 154C170 154 179 174 179 198C179 226 164 243 144 243S109 226 109 198C109 174 118 154 144 154Z',
        INK,
      ) +
      times(5, (gem) => shape(`M${108 + gem * 18} ${[146, 137, 134, 137, 146][gem]}l6 7 -6 7 -6 -7Z`, LAMP)),
  },
];

/**
 * The shift of (-34, -84) brings the part from x = 34 to 254 and y = 84 to 304 into the cell, so
 * the middle of the face at x = 144 lands at 110, half of 220. The order of the layers matters:
 * the head, from y = 142 to 244, hides the top of the neck, which starts at 222, and `over` comes
 * last so that hair, glasses or a patch can cover the features.
 */
const portrait = (person: Person): Drawing =>
  rect(0, 0, 220, 220, 0, person.ground) +
  place(
    -34,
    -84,
    1,
    (person.behind ?? '') +
      robe(person.robe) +
      rect(125, 222, 38, 52, 17, person.skin.shade) +
      (person.collar ?? '') +
      rect(104, 142, 80, 102, 40, person.skin.skin) +
      eyes +
      nose(person.skin) +
      (person.mouth ?? smile(DARK)) +
      person.over,
  );

/**
 * Four cells of 220 make 880 units across and three rows make 660 down. At the 1024 by 768 of
 * `ATLAS` in pictures.ts each cell becomes 256 pixels, so a further row would no longer fit that
 * shape.
 */
export const PEOPLE_ATLAS = grid(4, 220, PEOPLE.map(portrait));
