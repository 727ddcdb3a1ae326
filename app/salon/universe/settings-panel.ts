import type { LibraryItem, ObjectTool, ToolScope, ToolValue } from '../../../shared/object-registry';
import { clamp } from '../../../shared/values';
import { type Field, registerControls, registerFields } from '../../core/actions';
import { emit, on } from '../../core/events';
import { hub } from '../../core/hub';
import { state } from '../../core/state';
import { decimal } from '../../core/typography';
import { choices, field, html, icon, type Markup, range, switchLabel } from '../../kit';
import { type Part, part, redraw, remember } from '../../kit/parts';
import { libraryModel, libraryTools } from '../../library/library';
import { isInView, libraryCommand, setObjectSettings } from '../host/object-commands';
import { studioSettled, syncExactStudio } from '../host/studio-frame';
import { showsViewer } from '../host/studio-state';
import { kindOf, publicObject } from './catalog';
import {
  changeSetting,
  draft,
  focusOn,
  focusUniverseObject,
  inspect,
  removeObject,
  resetSettings,
  settingsOf,
  universeUI,
} from './draft';
import { choiceLabel, commandIcon, toolLabel } from './labels';
import { isRemovable } from './places';
import { updateSaveState } from './save-bar';
import './settings-panel.css';

const GROUPS: readonly { scope: ToolScope; title: string; isOpen?: true }[] = [
  { scope: 'object', title: 'Matières & objet', isOpen: true },
  { scope: 'renderer', title: 'Lumière & rendu', isOpen: true },
  { scope: 'camera', title: 'Caméra' },
  { scope: 'presentation', title: 'Présentation' },
  { scope: 'host', title: 'Outils du studio' },
];

/** How the object that the page speaks of is made, lit and looked at. */
export function settingsPanel(item: LibraryItem | undefined): Part[] {
  if (!item) return [part('none')`<p class="muted">Choisissez un objet pour retrouver ses réglages.</p>`];
  const { id, name, description } = item;
  const values = settingsOf(item);
  const tools = Object.entries(libraryTools(id)).filter(([, tool]) => tool.allowed !== false);
  const groups = GROUPS.flatMap(({ scope, title, isOpen }) => {
    const own = tools.filter(([, tool]) => (tool.scope ?? 'object') === scope);
    if (!own.length) return [];
    const isSettable = own.some(([, { type }]) => type !== 'command');
    return part(
      scope,
    )`<details class="universe-settings${!isSettable && ' commands'}"${isOpen && html` open`}>${[
      part('title')`<summary>${title}<small>${own.length}</small>${icon('chevron')}</summary>`,
      ...own.map(([key, tool]) => settingControl(id, key, tool, values[key])),
    ]}</details>`;
  });
  return [
    part(
      'item',
    )`<header class="universe-object"><h2>${name}</h2><p class="muted">${description}</p></header>`,
    ...(groups.length
      ? groups
      : [part('plain')`<p class="muted">Cet objet conserve ses réglages d’origine.</p>`]),
    part(
      'actions',
    )`<div class="universe-object-actions"><button type="button" class="btn" data-universe-reset>${icon('refresh')}Réglages par défaut</button>${
      isRemovable(item) &&
      html`<button type="button" class="btn" data-universe-remove>${icon('close')}Retirer du salon</button>`
    }</div>`,
    ...(kindOf(item) === 'cards'
      ? [part('faces')`<p class="muted">Les faces des cartes restent classiques pendant la partie.</p>`]
      : []),
  ];
}

const rounded = (value: unknown) => String(Number(Number(value).toFixed(3)));

/** One tool of the object. */
function settingControl(id: string, key: string, tool: ObjectTool, value: ToolValue | undefined): Part {
  const name = toolLabel(key, tool);
  if (tool.type === 'command')
    return part(
      key,
    )`<button type="button" class="btn" data-object-command="${key}" data-object-id="${id}">${icon(commandIcon(tool))}${name}</button>`;
  const attrs = html`id="object-setting-${key}" data-object-setting="${key}" data-object-id="${id}"`;
  return part(key)`<div>${input(name, tool, value, attrs, html`data-object-output="${key}"`)}</div>`;
}

function input(
  name: string,
  tool: ObjectTool,
  value: ToolValue | undefined,
  attrs: Markup,
  output: Markup,
): Markup {
  const { type, min, max = 1, step = 0.01 } = tool;
  if (type === 'boolean') return switchLabel(attrs, name, '', value === true);
  if (type === 'color') return field(name, html`<input type="color" value="${value}" ${attrs}>`);
  if (type !== 'choice')
    return range(name, Number(rounded(value)), { min, max, step, attrs, output, unit: '' });
  const offered = (tool.choices ?? []).map((choice) => [String(choice.value), choiceLabel(choice)] as const);
  return field(name, html`<select ${attrs}>${choices(offered, String(value))}</select>`);
}

/** What the player has set the tool to; nothing when it can't be set to that. */
function valueOf(tool: ObjectTool, control: Field): ToolValue | undefined {
  const { value } = control;
  if (tool.type === 'boolean') return (control as HTMLInputElement).checked;
  if (tool.type === 'choice') return tool.choices?.find((choice) => String(choice.value) === value)?.value;
  if (tool.type === 'color') return value;
  const number = value === '' ? Number.NaN : Number(value);
  return Number.isFinite(number) ? clamp(number, tool.min ?? -Infinity, tool.max ?? Infinity) : undefined;
}

/** They look at the object from near by, or at one of its parts; a salon is only seen as a whole. */
const CLOSE_LOOKS = ['cameraPreset', 'cameraMode', 'inspectPart'];

const needsCloseLook = ({ legacy }: LibraryItem, key: string): boolean =>
  !legacy && !showsViewer() && CLOSE_LOOKS.includes(key);

async function showAlone(item: LibraryItem): Promise<void> {
  inspect(item, 'object', false);
  hub.render();
  void syncExactStudio();
  await studioSettled();
}

/** The rest of the page stays as it is, and the slider under the finger: it is what it would be drawn as. */
function change(key: string, control: Field): void {
  const item = libraryModel(control.dataset.objectId);
  const tool = item && libraryTools(item.id)[key];
  const value = tool && tool.allowed !== false ? valueOf(tool, control) : undefined;
  if (!item || !tool || value === undefined) return;
  changeSetting(item, key, value);
  setObjectSettings(item.id, { [key]: value });
  const place = control.closest('[data-part]')!;
  const output = place.querySelector('[data-object-output]');
  if (output) output.textContent = decimal(Number(rounded(value)));
  remember(place, settingControl(item.id, key, tool, value));
  updateSaveState();
  if (needsCloseLook(item, key)) void showAlone(item);
}

const isContinuous = ({ type }: Field) => type === 'range' || type === 'color';
registerFields({
  objectSetting: {
    input: (key, control) => isContinuous(control) && change(key, control),
    change: (key, control) => !isContinuous(control) && change(key, control),
  },
});

const focused = (act: (item: LibraryItem) => void) => () => {
  const item = focusUniverseObject();
  if (!item) return;
  act(item);
  emit('korvane-refresh');
};

registerControls({
  async objectCommand(key, { dataset }) {
    const item = libraryModel(dataset.objectId);
    const tool = item && libraryTools(item.id)[key];
    if (!item || tool?.type !== 'command' || tool.allowed === false) return;
    const { action = key, scope, configKeys } = tool;
    const changesObject = ['object', 'renderer'].includes(scope) || configKeys?.length;
    if (changesObject || action === 'legacy-advanced') draft();
    if (!isInView(item) || needsCloseLook(item, action)) await showAlone(item);
    libraryCommand(action, { objectId: item.id, toolKey: key });
    updateSaveState();
  },
  universeReset: focused((item) => setObjectSettings(item.id, resetSettings(item))),
  universeRemove: focused(removeObject),
});

/** An object changes its own settings too, for example at a command. Whoever is using a control keeps it as it is. */
on('korvane-object-settings', ({ id, values }) => {
  const tools = libraryTools(id);
  for (const control of document.querySelectorAll<HTMLElement>(
    `[data-object-setting][data-object-id="${id}"]`,
  )) {
    const { objectSetting: key = '' } = control.dataset;
    const tool = tools[key];
    const place = control.closest('[data-part]')!;
    if (!tool || place.contains(document.activeElement)) continue;
    redraw(place, settingControl(id, key, tool, values[key] as ToolValue));
  }
  updateSaveState();
});

on('korvane-universe-settings', ({ id }) => {
  const item = libraryModel(id);
  if (state.page.route !== 'salon' || !publicObject(item, { inventory: true })) return;
  focusOn(item);
  Object.assign(universeUI(), { panel: 'settings', open: true });
  state.studio.libraryInspect = { id: item.id, mode: state.studio.libraryInspect?.mode ?? 'room' };
  emit('korvane-refresh');
});
