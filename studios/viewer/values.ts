import { effectiveTools, normalizeModelSettings } from '../../shared/object-library-tools';
import type { ModelSettings, ToolSchema } from '../../shared/object-registry';
import { type ShownItem, viewer } from './state';

const COMPARED = ['compareLeft', 'compareCenter', 'compareRight'];
const CARD_MODEL = 'atelier-cards-';

const numberOf = (id: string) => Number(id.slice(-2));

export const toolsOf = (item: ShownItem): ToolSchema => item.tools ?? effectiveTools(item);

/** One sound value for every setting, within what the player may change. */
export function valuesFor(item: ShownItem, input: unknown): ModelSettings {
  const { role, allowedIds } = viewer;
  let tools = toolsOf(item);
  if (role === 'admin')
    tools = Object.fromEntries(Object.entries(tools).map(([key, tool]) => [key, { ...tool, allowed: true }]));
  const values = normalizeModelSettings(item, input, tools);
  if (role === 'player' && item.kind === 'cards' && !item.legacy) {
    // Only decks that the player may use lie side by side.
    const choices = allowedIds.filter((id) => id.startsWith(CARD_MODEL)).map(numberOf);
    for (const key of COMPARED)
      if (!choices.includes(Number(values[key]))) values[key] = choices[0] ?? numberOf(item.id);
  }
  return values;
}
