import type { StudioCollection } from '../shared/protocol/studio';

/** What these screens remember for as long as the page lives. */
interface OlderState {
  shopFilter: string;
  /** Pimlo gives his advice. */
  mascotOpen: boolean;
  /** Which of the two collections of tables the views list; the collection page also shows both. */
  studioCollection?: StudioCollection;
  collectionFilter?: StudioCollection | 'all';
  /** Moving the pieces of the salon views, and the piece on which their tools work. */
  sceneEdit?: boolean;
  sceneSelected?: string;
}

export const older: OlderState = { shopFilter: 'all', mascotOpen: false };
