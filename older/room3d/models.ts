/*
 * Fills the two stores that pieces are built from: simple templates, loaded as a fixed set, and
 * the model library, loaded by what the current salon and mode need.
 */
import { ObjectLoader } from 'three';
import type { ModelName } from './pieces';
import { mascotModel } from './pimlo';
import type { Room } from './record';
import { loadModelLibrary } from './reference-models';
import { shownSalon } from './salon';

const TEMPLATES: ModelName[] = ['table-lounge', 'chair-club', 'chair-royal', 'lamp', 'plant', 'hourglass'];

/** The simple furniture that stands in for what the library lacks. */
export async function loadModels({ templates }: Room): Promise<void> {
  // The templates load side by side, and one failed reply rejects the whole call.
  await Promise.all(
    TEMPLATES.map(async (name) => {
      const reply = await fetch(`assets/models/${name}.json`);
      if (!reply.ok) throw new Error(`Modèle 3D manquant : ${name}`);
      templates.set(name, new ObjectLoader().parse(await reply.json()));
    }),
  );
}

/** Loads the models of the salon on show that the library does not hold yet. */
export async function ensureReferenceModels(room: Room): Promise<void> {
  const { mascot, chair, seatStyles, objects, background } = shownSalon(room);
  // Seated figures are wanted only in a game, where chairs have players.
  const figures = room.mode === 'game' ? ['player-seated', 'bot-seated'] : [];
  // Lamp and plant are listed even if the player owns neither, because `placeProps` then sets up
  // its own. Ids may occur twice.
  room.wantedModels = [
    'table-home',
    mascotModel(mascot),
    chair || 'chair-club',
    ...Object.values(seatStyles),
    'object-lamp',
    'object-plant',
    ...objects,
    ...figures,
    background,
  ];
  await loadModelLibrary('assets/models/review-models.json', {
    ids: room.wantedModels,
    includeCandidates: true,
    library: room.library,
  });
}
