// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { initialState } from '../../app/core/initial-state';
import { state } from '../../app/core/state';
import { html } from '../../app/kit';
import { fill } from '../../app/kit/fill';
import { studioTable } from '../../app/salon/host/tables';
import { listenToControls } from '../../app/shell/controls';
import { effectiveTools, objectDefinitions } from '../../shared/object-library';
import type { LibraryItem } from '../../shared/object-registry';
import { normalizeSalon, type Salon } from '../../shared/salon';
import { naturalRoomControls } from './interior';
import { textureControls } from './tuning';

// Vitest lifts this call above the imports, so modules that import the registry data get the
// fixtures from their first load.
vi.mock('../../shared/object-registry-data', () => import('../../shared/object-registry-fixtures'));
// Called once, while `beforeEach` refills the body for each test; the new controls are heard
// because their events bubble.
listenToControls();

const items = objectDefinitions().map(
  (definition): LibraryItem => ({
    ...definition,
    published: true,
    publicationStatus: 'published',
    availability: 'free',
    tools: effectiveTools(definition),
  }),
);
/** The salon as the next save leaves it. */
const saved = (salon: Partial<Salon>) => normalizeSalon(salon, [], { items });

const TABLE = 'table-signature-cyber';

beforeEach(() => {
  const situation = { server: 'https://jeu.example', salon: saved({ table: TABLE }) };
  // Assigned into the existing object, because the modules under test hold the same `state`.
  // `situation` comes last and so wins over the initial values.
  Object.assign(state, initialState({ data: {}, recovered: false }), situation);
  fill(document.body, html`${textureControls(studioTable(TABLE))}${naturalRoomControls()}`);
});

/**
 * Setting `value` from a script fires nothing, so the event is sent by hand. Its type matters: the
 * sliders answer to `input`, the lists of the room to `change`.
 */
function set(selector: string, value: string, event: string): void {
  const field = document.querySelector<HTMLInputElement>(selector)!;
  field.value = value;
  field.dispatchEvent(new Event(event, { bubbles: true }));
}
const press = (selector: string) => document.querySelector<HTMLElement>(selector)!.click();

test('a slider changes one value of the table, and the next save keeps it', () => {
  // What `ORIGINAL_TUNING` gives for a signature table of the `cyber` theme, hence the bloom of
  // 0.92.
  const tuning = { exposure: 1.25, env: 1.6, normal: 1.2, bloom: 0.92 };
  set('[data-table-texture=exposure]', '2', 'input');
  expect(document.querySelector('[data-texture-output=exposure]')!.textContent).toBe('2.00');
  expect(state.salon.tableTuning[TABLE]).toEqual({ ...tuning, exposure: 2 });
  expect(saved(state.salon).tableTuning[TABLE]).toEqual({ ...tuning, exposure: 2 });

  press('[data-reset-textures]');
  expect(saved(state.salon).tableTuning[TABLE]).toEqual(tuning);
});

test('a ready-made room brings its own decorations and light, and more can be added; a draft stays one', () => {
  // The night room replaces the decorations with its own four; `books`, pressed afterwards, is
  // appended, and `toEqual` checks that order too.
  press('[data-natural-night]');
  press('[data-room-decoration=books]');
  set('[data-natural-field=seatCount]', '6', 'change');
  const room = { interior: 'walnut', furniture: 'club', timeOfDay: 'night', seatCount: 6 };
  const kept = saved(state.salon);
  expect(kept).toMatchObject(room);
  expect(kept.decorations).toEqual(['plant', 'sconces', 'floorlamp', 'vase', 'books']);
  expect(kept.tableEffects[TABLE]).toMatchObject({ godrays: false, dynamicLight: false, particles: false });

  // With a preview in place, the garden preset changes this copy, and the salon itself stays
  // `walnut`.
  state.studio.preview = structuredClone(state.salon);
  press('[data-natural-preset=garden]');
  expect([state.studio.preview.interior, state.salon.interior]).toEqual(['garden', 'walnut']);
});
