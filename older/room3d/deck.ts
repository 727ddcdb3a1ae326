import { BoxGeometry, Group } from 'three';
import { cachedMaterial, texture } from './materials';
import { addPart } from './parts';
import { placePiece, slot } from './pieces';
import type { Room } from './record';
import { shownSalon } from './salon';
import type { RoomPose } from './seats';

/** The deck that lies on the salon's table, the chosen back up. */
export function makeDeck(room: Room, pose: RoomPose): Group {
  const { id, color, image } = slot('back', shownSalon(room).back);
  const paper = cachedMaterial(room, 'deck-paper', 0xf5e9cd, { roughness: 0.9 });
  // A drawn back brings its own colours; the others share one pattern and tint it.
  const back = cachedMaterial(room, `deck-${id}`, image ? '#fff' : color || '#7B3141', {
    roughness: 0.75,
    map: texture(room, image ? `assets/${image}.svg` : 'assets/cards/back-red.webp'),
  });
  const deck = new Group();
  addPart(deck, new BoxGeometry(0.32, 0.055, 0.46), [paper, paper, back, paper, paper, paper], [0, 0.028, 0]);
  return placePiece(room, deck, 'deck', pose);
}
