/*
 * Turns a salon, a table and the situation on screen into the record that a studio page is
 * configured with. It reads no shared state, so the screen on show and a table built ahead get
 * their records by the same rules. Players and seat key count only in a game; a preview leaves
 * them empty.
 */
import type { StudioTheme } from '../../../shared/object-registry';
import type { InspectedPiece, StudioConfiguration, StudioView } from '../../../shared/protocol/studio';
import type { ShownSalon } from '../../core/game-salon';

interface Situation {
  salon: ShownSalon;
  table: { id: string; studio: StudioTheme };
  mode?: 'game' | 'preview';
  route?: string;
  playerIds?: string[];
  seatCount?: number;
  seatKey?: string;
  inspect?: InspectedPiece | null;
  view?: string;
  reduceMotion?: boolean;
  graphics?: StudioConfiguration['graphics'];
}

/** What a studio page is to show of the salon. The record shares the salon's own lists and maps. */
export function studioConfiguration({
  salon,
  table,
  mode = 'preview',
  route = '',
  playerIds = [],
  seatCount = 4,
  seatKey = '',
  inspect = null,
  view = 'orbit',
  reduceMotion = false,
  graphics = 'auto',
}: Situation) {
  const isGame = mode === 'game';
  const visit = route === 'visit';
  const { interior, exterior, furniture, curtains, carpet, timeOfDay, decorations, decorModels } = salon;
  // Spread last into both values and effects, so it wins over the older maps: a tuning of 1 there
  // and 2 here gives 2. Without an entry the older maps stand alone.
  const settings = salon.modelSettings?.[table.id];
  return {
    visit,
    playerIds: isGame ? playerIds : [],
    seatKey: isGame ? seatKey : '',
    theme: table.studio.theme as StudioConfiguration['theme'],
    mode,
    inspect,
    view: (isGame ? 'game' : visit ? 'room' : view) as StudioView,
    values: { ...salon.tableTuning?.[table.id], ...settings },
    effects: { ...salon.tableEffects?.[table.id], ...settings },
    decor: {
      interior,
      exterior,
      furniture,
      curtains,
      carpet,
      timeOfDay,
      decorations,
      decorModels,
      modelSettings: salon.modelSettings,
      seats: isGame ? seatCount : (salon.seatCount ?? 4),
    },
    reduceMotion,
    graphics,
  } satisfies Omit<StudioConfiguration, 'requestId'>;
}
