import { CATALOG } from '../../shared/catalog';
import { makeDeck, SUIT_NAME } from '../../shared/game';
import { cardSrc } from '../kit';
import { DECOR } from '../table/arena';

/** The browser shows a picture that is held like this at once, even when the server is gone. */
const held: HTMLImageElement[] = [];

function hold(address: string, isMask = false): Promise<void> {
  const picture = new Image();
  // A mask is asked for in another way, and only a picture that was asked for in the same way can stand in.
  if (isMask) picture.crossOrigin = 'anonymous';
  picture.fetchPriority = 'low';
  picture.src = address;
  held.push(picture);
  // Unpacked, a deck takes 70 MB: that is for the cards that are shown.
  return new Promise((done) => {
    picture.onload = picture.onerror = () => done();
  });
}

/** Fetches what any table may show, the room before the cards; resolves when all have come or failed. */
export async function downloadTablePictures(): Promise<void> {
  const chairs = CATALOG.filter(({ kind }) => kind === 'chair').map(({ image }) => `${image}.webp`);
  const decor = DECOR.map(([, picture]) => `${picture}.webp`);
  const suits = Object.keys(SUIT_NAME).map((suit) => `suit-${suit}.svg`);
  const room = ['icon.svg', 'floor-weave.svg', ...suits, ...chairs, ...decor].map((name) =>
    hold(`assets/${name}`),
  );
  const back = hold('assets/game-card-weave.svg', true);
  await Promise.all([back, ...room, ...makeDeck(1).map((card) => hold(cardSrc(card)))]);
}
