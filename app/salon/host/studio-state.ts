import type { StudioTable } from '../../../shared/catalog';
import type { GameView } from '../../../shared/game';
import type { ToViewer, ViewerAction } from '../../../shared/protocol/object-viewer';
import type {
  AppMessage,
  SeatLayout,
  StudioAction,
  StudioCollection,
  StudioWindow,
} from '../../../shared/protocol/studio';
import { isApplicationHidden } from '../../core/inert';
import { state } from '../../core/state';

export type ViewerConfiguration = Omit<Extract<ViewerAction, { type: 'configure' }>, 'type' | 'requestId'>;

/** Something that the frame's page still has to say. */
export interface Answer {
  /** False when nothing came in time, or something newer is asked for. */
  result: Promise<boolean>;
  settle(isGood: boolean): void;
}

const PATIENCE = 35_000;

export function awaitAnswer(giveUp: () => void): Answer {
  let settle!: (isGood: boolean) => void;
  const result = new Promise<boolean>((resolve) => {
    settle = resolve;
  });
  const timer = setTimeout(() => {
    giveUp();
    settle(false);
  }, PATIENCE);
  return {
    result,
    settle(isGood) {
      clearTimeout(timer);
      settle(isGood);
    },
  };
}

/** The one frame in which the page shows its 3D scenes, and what is known of it. */
interface Studio {
  holder?: HTMLElement;
  frame?: HTMLIFrameElement;
  /** Which page the frame holds; empty to have it loaded anew. */
  collection: StudioCollection | 'object-preview' | '';
  /** The page has reported ready; until then it hears nothing. */
  isLoaded: boolean;
  /** Until the page is ready. */
  loading?: Answer;
  /** What the player was told when the page in the frame did not come. */
  failure?: string;
  /** The element of the screen over which the frame lies. */
  host?: HTMLElement;
  table?: StudioTable;
  /** The last thing that the viewer of single objects was told to show. */
  viewed?: ViewerConfiguration;
  /** The players at the table, the local one first. */
  roster: string[];
  /** The game that the table showed last. */
  game?: GameView;
  seats?: SeatLayout;
  /** The page shows the game that is being played. */
  isTableReady: boolean;
  /** The game has moved from the flat table to the one in the page. */
  isTableShown: boolean;
  /** The configuration that the page has confirmed, as text; empty when it has changed since. */
  applied: string;
  appliedInterior: string;
  /** The one that it is taking in. */
  applying?: Answer & { key: string };
  /** Only the answer to the latest request counts. */
  requestId: number;
  /** All settings of the table's own page are open over the whole window. */
  isAdvanced: boolean;
}

export const studio: Studio = {
  collection: '',
  isLoaded: false,
  roster: [],
  isTableReady: false,
  isTableShown: false,
  applied: '',
  appliedInterior: 'studio',
  requestId: 0,
  isAdvanced: false,
};

export const showsViewer = (): boolean => studio.collection === 'object-preview';

/** The window of the frame; nothing when its page could not be loaded, since the browser's own can't be read. */
export function studioWindow(): StudioWindow | undefined {
  const view = studio.frame?.contentWindow;
  try {
    return view?.document ? (view as unknown as StudioWindow) : undefined;
  } catch {
    return undefined;
  }
}

const post = (sent: AppMessage | ToViewer) => {
  if (studio.isLoaded) studio.frame?.contentWindow?.postMessage(sent, location.origin);
};

type Name = StudioAction['action'];
type FieldsOf<Wanted, Action = StudioAction> = Action extends { action: infer Names }
  ? Wanted extends Names
    ? Omit<Action, 'action'>
    : never
  : never;

/** Tells the page with the table something; the viewer understands only whether it is to move. */
export function message<Action extends Name>(
  action: Action,
  ...[fields]: Record<never, never> extends FieldsOf<Action>
    ? [fields?: FieldsOf<Action>]
    : [fields: FieldsOf<Action>]
): void {
  if (!showsViewer()) post({ source: 'korvane-app', action, ...fields } as unknown as AppMessage);
  else if (action === 'active')
    objectMessage({ type: 'active', ...(fields as unknown as { value: boolean }) });
}

/** Somebody sees the view. Otherwise it rests with its last picture, which costs nothing. */
export const isActive = (): boolean =>
  !(document.hidden || state.page.appSuspended || isApplicationHidden()) &&
  Boolean(studio.host?.isConnected) &&
  (!studio.game || studio.isTableShown);

export const tellActive = (): void => message('active', { value: isActive() });

export const objectMessage = (action: ViewerAction): void =>
  post({ source: 'korvane-object-preview', ...action });

/** Sends an action of the player; what changes the picture makes the next configuration count in full. */
export const studioCommand: typeof message = (action, ...fields) => {
  if (action === 'tuning' || action === 'camera') studio.applied = '';
  message(action, ...fields);
};
