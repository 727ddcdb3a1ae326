/*
 * Builds a salon that holds every object of the library, with long numbers in each place.
 */
import { objectDefinitions } from '../shared/object-library';
import { normalizeSalon, type Salon } from '../shared/salon';

/** As large as a guest's salon may be: everything stands somewhere, to the last digit. */
export function largeSalon(): Salon {
  const modelIds = objectDefinitions().map(({ id }) => id);
  const { objects } = normalizeSalon({ objects: modelIds });
  const seats = Array.from({ length: 20 }, (_, index) => `seat-${index}`);
  const near = 1.2345678901234566e-7;
  const place = { x: near, y: near, z: -near, rotation: -near, scale: 101.2345678901234 };
  const places = Object.fromEntries(
    ['table', 'deck', 'mascot', ...seats, ...objects].map((id) => [id, place]),
  );
  const modelSettings = Object.fromEntries(modelIds.map((id) => [id, {}]));
  // Places and settings are put in after `normalizeSalon` has run, so it gets no chance to shorten
  // or drop them.
  return { ...normalizeSalon({}), objects, placements: places, positions3d: places, modelSettings };
}
