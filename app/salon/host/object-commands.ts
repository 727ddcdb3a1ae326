import { normalizeModelSettings } from '../../../shared/object-library';
import type { LibraryItem, ModelSettings } from '../../../shared/object-registry';
import { emit } from '../../core/events';
import { displaySalon, type ShownSalon } from '../../core/game-salon';
import { state } from '../../core/state';
import { libraryModel, libraryTools } from '../../library/library';
import { message, objectMessage, showsViewer, studio } from './studio-state';

/** How an object of the salon is set, from the older maps to the newer one and then to what is being changed. */
export const settingsIn = (salon: ShownSalon, item: LibraryItem, changes?: ModelSettings): ModelSettings =>
  normalizeModelSettings(
    item,
    {
      ...salon.tableTuning?.[item.id],
      ...salon.tableEffects?.[item.id],
      ...salon.modelSettings?.[item.id],
      ...changes,
    },
    libraryTools(item.id),
  );

/** Cards lie in no salon: the 3D view has them only while they are shown alone. */
export const isInView = ({ id, kind }: LibraryItem): boolean =>
  showsViewer() ? studio.viewed?.item.id === id : kind !== 'cards';

/** Shows new settings of an object; whoever changes them keeps them in the salon as well. */
export function setObjectSettings(id: string, changes: ModelSettings): void {
  const item = libraryModel(id);
  if (!item) return;
  const values = settingsIn(displaySalon(), item, changes);
  studio.applied = '';
  if (!isInView(item)) return;
  if (!showsViewer()) message('library-settings', { id: item.id, values });
  else {
    studio.viewed = { ...studio.viewed!, values };
    objectMessage({ type: 'configure', requestId: ++studio.requestId, ...studio.viewed });
  }
}

/** Runs a command of an object, for example to open it; false when it has no such command for players. */
export function libraryCommand(
  command: string,
  payload: { objectId?: string; toolKey: string; [field: string]: unknown },
): boolean {
  const { toolKey } = payload;
  const item = libraryModel(payload.objectId ?? state.studio.libraryInspect?.id ?? displaySalon().table);
  const tools = item && libraryTools(item.id);
  const tool = tools && Object.hasOwn(tools, toolKey) ? tools[toolKey] : undefined;
  if (!item || tool?.type !== 'command' || tool.allowed === false) return false;
  const { id } = item;
  if (tool.action === 'legacy-advanced') emit('korvane-universe-settings', { id });
  else if (showsViewer()) objectMessage({ type: 'command', key: command, toolKey, values: payload });
  else message('library-command', { key: command, actionName: command, id, toolKey, payload });
  return true;
}
