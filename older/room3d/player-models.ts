import { Group, MeshStandardMaterial, type Texture } from 'three';
import type { PlayerView } from '../../shared/game/types';
import { addFan } from './fan';
import type { ReferenceLibrary } from './record';
import { instantiateReferenceModel } from './reference-models';

/** A figure from the library with a fan of cards in its hands; nothing when the library has none for this player. */
export function createSeatedPlayer(
  library: ReferenceLibrary,
  { id, bot = false, finished = false }: Pick<PlayerView, 'id'> & Partial<PlayerView>,
  { backTexture }: { backTexture?: Texture } = {},
): Group | undefined {
  const playerModel = bot ? 'bot-seated' : 'player-seated';
  const model = instantiateReferenceModel(library, playerModel, { height: bot ? 1.4 : 1.45 });
  if (!model) return undefined;
  const figure = new Group().add(model);
  const decorativeCardMaterial = new MeshStandardMaterial({
    color: backTexture ? 0xffffff : 0x295845,
    map: backTexture ?? null,
    roughness: 0.8,
  });
  figure.userData = { playerId: id, playerModel, decorativeCardMaterial };
  addFan(figure, decorativeCardMaterial, [1.04, 0.6], !finished);
  return figure;
}
