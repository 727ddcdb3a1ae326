import { makeDeck } from '../../shared/game';
import { cardSrc } from '../kit/index';

/** The browser shows a picture that is held like this at once, even when the server is gone. */
const held: HTMLImageElement[] = [];

export function downloadCards(): void {
  for (const card of makeDeck(1)) {
    const picture = new Image();
    picture.fetchPriority = 'low';
    picture.src = cardSrc(card);
    held.push(picture);
  }
}
