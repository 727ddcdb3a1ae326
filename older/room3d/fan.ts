import { BoxGeometry, type Material, type Object3D } from 'three';
import { addPart } from './parts';
import type { Room } from './record';

/** Three card backs in the hands of a figure. They say nothing of the player's real hand. */
export function addFan(figure: Object3D, material: Material, [y, z]: [number, number], isShown: boolean) {
  return [-1, 0, 1].map((side) => {
    const card = addPart(figure, new BoxGeometry(0.12, 0.18, 0.012), material, [side * 0.058, y, z]);
    card.rotation.z = side * 0.18;
    card.visible = isShown;
    card.userData.decorativeHand = true;
    return card;
  });
}

/** The fans are put away while cards are dealt, and for good once a player has finished. */
export function showFans({ game, seats }: Pick<Room, 'game' | 'seats'>, isDealing: boolean): void {
  for (const { id, group } of seats) {
    const hasCards = !game?.players.find((player) => player.id === id)?.finished;
    group?.traverse((part) => {
      if (part.userData.decorativeHand) part.visible = hasCards && !isDealing;
    });
  }
}
