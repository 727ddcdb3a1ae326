/*
 * Furnishes the room around the table: draws the ready-made rooms, the lists and the accessories,
 * and writes what is chosen into the edited salon. The markup reads `displaySalon()`, while
 * changes go through `furnish`, which alters `editedSalon()`, keeps it and then emits
 * `korvane-scene-update`. Data attributes join the two halves, each matching a name registered at
 * the end. Presets and accessories also switch the studio to the view of the room; the lists leave
 * the view alone.
 */
import { registerControls, registerFields } from '../../app/core/actions';
import { emit } from '../../app/core/events';
import { displaySalon, type ShownSalon } from '../../app/core/game-salon';
import { state } from '../../app/core/state';
import { choices, field, html, icon, type Markup } from '../../app/kit';
import { editedSalon, keepSalon, setTableLook } from '../../app/salon/edited-salon';
import { studioTable } from '../../app/salon/host/tables';
import type { Salon } from '../../shared/salon';
import '../tiles.css';
import { NATURAL_DECORATIONS, NATURAL_EFFECTS, PRESETS, type Preset } from './presets';
import './furnishing.css';

type Choice = readonly [value: string, label: string];
type RoomField = 'interior' | 'furniture' | 'curtains' | 'carpet' | 'timeOfDay';

/**
 * The name is both the field of the salon and the `data-natural-field` of its list, and the first
 * part of a choice is the value stored there. A label can change freely; a value is also what
 * presets and kept salons refer to.
 */
const LISTS: readonly (readonly [name: RoomField, label: string, choices: readonly Choice[]])[] = [
  [
    'interior',
    'L’intérieur',
    [
      ['studio', 'Studio d’origine'],
      ['atelier', 'Atelier · Chêne & lin'],
      ['walnut', 'Salon · Noyer & cuir'],
      ['garden', 'Verrière · Plantes & lumière'],
    ],
  ],
  [
    'furniture',
    'Les chaises et fauteuils',
    [
      ['none', 'Sans siège ajouté'],
      ['oak', 'Chaise Atelier · Chêne & cannage'],
      ['club', 'Fauteuil Club · Bois & cuir noir'],
      ['linen', 'Fauteuil Cocon · Tissu naturel'],
      ['dining', 'Chaise de salon · Cuir capitonné'],
      ['lounge', 'Fauteuil Lounge · Cuir patiné'],
    ],
  ],
  [
    'curtains',
    'Les rideaux',
    [
      ['none', 'Sans rideaux'],
      ['linen', 'Lin écru'],
      ['sage', 'Lin vert sauge'],
      ['velvet', 'Velours de salon'],
    ],
  ],
  [
    'carpet',
    'La moquette ou le tapis',
    [
      ['none', 'Sol d’origine'],
      ['wool', 'Moquette · Laine bouclée'],
      ['jute', 'Tapis · Jute tissée'],
      ['heritage', 'Tapis · Motif de salon'],
    ],
  ],
  [
    'timeOfDay',
    'L’ambiance lumineuse',
    [
      ['day', 'Jour · Lumière naturelle'],
      ['night', 'Nuit · Lumières chaleureuses'],
    ],
  ],
];
/**
 * Option values are text, so the counts are written as strings here and turned back into numbers
 * when a choice is made.
 */
const SEATS: readonly Choice[] = ['2', '4', '6'].map((count) => [count, `${count} sièges`]);

/**
 * The first entry is the name kept in `salon.decorations`; the last is the icon shown until the
 * piece stands in the room, when `check` takes its place.
 */
const DECORATIONS = [
  ['plant', 'Plantes en pots', 'Feuillage et terre cuite', 'leaf'],
  ['sconces', 'Appliques murales', 'Lumière chaude et laiton', 'sun'],
  ['floorlamp', 'Lampadaire de lecture', 'Métal et abat-jour en tissu', 'sun'],
  ['sideboard', 'Buffet en noyer', 'Portes, pieds et poignées', 'layers'],
  ['vase', 'Vase en céramique', 'Avec sa petite table en bois', 'diamond'],
  ['books', 'Livres de salon', 'Pages et couvertures en relief', 'book'],
  ['frame', 'Cadre photographique', 'Cadre, dos et verre en volume', 'copy'],
] as const;
/**
 * Presets pass their `interior`, so a new one needs a picture of that name; `night` is the one
 * name used here that is no interior.
 */
const picture = (name: string) => `studios/previews/interior-${name}.png`;

/** The room around the table: ready-made ones, each piece by itself, and what decorates it. */
export function naturalRoomControls(): Markup {
  const salon = displaySalon();
  return html`<section class="stack natural-room"><header class="furnishing-head"><h2>Un intérieur où se retrouver</h2><button type="button" class="btn" data-studio-action="camera" data-view="room">${icon('eye')}Voir le salon</button><p class="muted">Du bois, du tissu et des matières naturelles. Chaque élément est un véritable objet 3D.</p></header>
<div class="room-presets">${PRESETS.map((preset) => presetButton(preset, salon))}</div>
<article class="night-room"><img src="${picture('night')}" alt="Le salon en 3D, de nuit, avec sa vue extérieure" width="960" height="540" loading="lazy"><div><h3>La nuit tombe au salon.</h3><p>Des lumières chaleureuses, du cuir et du bois. Derrière les fenêtres, une vraie vue panoramique nocturne.</p><button type="button" class="btn" data-natural-night>${icon('moon')}Essayer l’ambiance de nuit</button></div></article>
<div class="room-fields">${LISTS.map(([name, label, entries]) =>
    field(
      label,
      html`<select data-natural-field="${name}">${choices(entries, salon[name] || 'none')}</select>`,
    ),
  )}${field(
    'Sièges dans l’aperçu',
    html`<select data-natural-field="seatCount">${choices(SEATS, String(salon.seatCount ?? 4))}</select>`,
    'En partie, un siège par joueur encore présent.',
  )}</div>
${decorationControls(salon)}
<p class="muted">Les meubles s’ajoutent autour de votre table. Les objets qui font partie du modèle de table restent en place.</p></section>`;
}

/**
 * Compares the interior alone: the walnut tile stays pressed after other chairs are chosen, and
 * also for the night room, which is walnut with another time of day.
 */
const presetButton = ({ interior, title, text }: Preset, salon: ShownSalon) =>
  html`<button type="button" class="picture-tile" data-natural-preset="${interior}" aria-pressed="${String(salon.interior === interior)}"><img src="${picture(interior)}" alt="" width="960" height="540" loading="lazy"><b>${title}</b><small>${text}</small></button>`;

/** What can stand or hang in the room beside the table. */
export const decorationControls = (salon: ShownSalon): Markup =>
  html`<h3>Choisissez vos accessoires 3D</h3><div class="room-decorations">${DECORATIONS.map(
    ([slot, title, text, symbol]) => {
      const stands = Boolean(salon.decorations?.includes(slot));
      return html`<button type="button" data-room-decoration="${slot}" aria-pressed="${String(stands)}">${icon(stands ? 'check' : symbol)}<span><b>${title}</b><small>${text}</small></span><em>${stands ? 'Retirer' : 'Ajouter'}</em></button>`;
    },
  )}</div>`;

/**
 * `change` has to alter the salon it is given, since what it returns is ignored. The event goes
 * out last, when the salon is already changed and kept.
 */
function furnish(change: (salon: Salon) => void): void {
  change(editedSalon());
  keepSalon();
  emit('korvane-scene-update');
}

/** What is seen best from the room, and not from above the table. */
const furnishRoom = (change: (salon: Salon) => void) => {
  // Set before `furnish`, so whoever hears the scene event already finds the view of the room
  // chosen.
  state.studio.studioRoomView = true;
  furnish(change);
};

function settleIn(salon: Salon): void {
  setTableLook(salon, studioTable(salon.table).id, { effects: NATURAL_EFFECTS });
  // Replaces what stood there before. The copy keeps later changes to one salon out of the shared
  // list.
  salon.decorations = [...NATURAL_DECORATIONS];
}

const furnishAs = (wanted: string, more: Partial<Salon> = {}) => {
  // `title` and `text` are split off so that they do not end up in the salon. `wanted` must be the
  // interior of a preset: `studio` can be chosen in the list but has none, and would throw here.
  const { title, text, ...furnishing } = PRESETS.find(({ interior }) => interior === wanted)!;
  furnishRoom((salon) => {
    // A preset sets four fields and leaves the time of day as it was, so the garden chosen after
    // the night room stays at night. `more` comes last and can override the preset.
    Object.assign(salon, furnishing, more);
    settleIn(salon);
  });
};

registerControls({
  naturalPreset: (wanted) => furnishAs(wanted),
  naturalNight: () => furnishAs('walnut', { timeOfDay: 'night' }),
  roomDecoration: (slot) =>
    furnishRoom((salon) => {
      // A salon without a list counts as an empty room. With `plant` and `vase` standing, pressing
      // `vase` leaves `plant`, and pressing `books` gives `plant`, `vase`, `books`; both ways make
      // a new array.
      const standing = Array.isArray(salon.decorations) ? salon.decorations : [];
      salon.decorations = standing.includes(slot)
        ? standing.filter((other) => other !== slot)
        : [...standing, slot];
    }),
});
registerFields({
  // `seatCount` is stored as a number, so "6" becomes 6; the other fields keep the text of the
  // option.
  naturalField: (name, { value }) =>
    furnish((salon) => Object.assign(salon, { [name]: name === 'seatCount' ? Number(value) : value })),
});
