/*
 * Puts together the salon page: the stage with the 3D view, and over it the top bar, the mode and
 * view buttons and the panel of tools. All of it is drawn from state.studio and universeUI(). The
 * controls at the end change that state and emit 'korvane-refresh', or pass a command on to the
 * view. While the salon is being arranged, the layout panel takes the place of the choices.
 */
import type { LibraryItem } from '../../../shared/object-registry';
import { registerControls } from '../../core/actions';
import { emit } from '../../core/events';
import { hub } from '../../core/hub';
import { state, type UniverseUI } from '../../core/state';
import { html, icon, iconButton, type Markup } from '../../kit';
import { type Part, part } from '../../kit/parts';
import { isInView, libraryCommand } from '../host/object-commands';
import { studioCommand } from '../host/studio-state';
import { presetsPanel } from './ambiences';
import { roomEditorPanel } from './arrange-panel';
import { isArranging } from './arranging';
import { choicesPanel } from './choices-panel';
import { canRecenter, focusOn, focusUniverseObject, inspect, recentreCommand, universeUI } from './draft';
import { restoreScroll, scrollKey } from './panel-scroll';
import { saveBar } from './save-bar';
import { settingsPanel } from './settings-panel';
import { salonStage } from './stage';
import { stillSalon } from './still';
import './screen.css';

/** "Mon univers": the player's salon over the whole window, and the tools that change it. */
export function universeScreen(): Markup {
  const item = focusUniverseObject();
  // Must come before the parts are made, since the panel and its scroll key read the collection
  // and focusId that this may set.
  adoptFocus(item);
  // This only queues its work as a microtask, so it can be called before the markup exists.
  restoreScroll();
  const { open } = universeUI();
  const isEditing = isArranging();
  // The screen's outermost element holds the 3D view and is never drawn anew.
  document.body.classList.toggle('universe-panel-open', open);
  return part(
    'universe',
  )`<div class="universe">${salonStage('universe', 'Préparation du salon')}${stillSalon()}${part(
    'tools',
  )`<section class="new-universe${isEditing && ' universe-arranging'}" aria-label="Personnaliser mon univers">${[
    part('area')`<div class="universe-view-area" data-universe-viewport aria-hidden="true"></div>`,
    topBar(item),
    modes(isEditing),
    views(item),
    open ? panel(item, isEditing) : opener(isEditing),
  ]}</section>`}</div>`;
}

/** As the page of its route it goes by this name. */
export { universeScreen as modelSalonScreen };

/** The page opens on the table, in the collection where it is found. */
function adoptFocus(item: LibraryItem | undefined): void {
  if (!item) return;
  // On the first visit focusId is empty, and the collection is set along with it. Later, with no
  // draft and no object inspected, only the id follows the object, and the collection that the
  // player is browsing stays open.
  if (!universeUI().focusId) focusOn(item);
  else if (!state.studio.preview && !state.studio.libraryInspect) universeUI().focusId = item.id;
}

const topBar = (item: LibraryItem | undefined): Part =>
  part('top')`<header class="universe-topbar">${iconButton(
    'Revenir à la page précédente',
    'back',
    html`data-universe-back`,
  )}<div><h1>Mon univers</h1><p${item && html` title="${item.name}"`}>${
    item?.name ?? 'Votre salon, à votre image'
  }</p></div>${iconButton('Ouvrir la boutique', 'shop', html`data-route="shop"`)}</header>`;

/**
 * In these templates a plain false leaves something out, as with the disabled attributes; String()
 * makes sure that the word "false" is written.
 */
const choice = (attrs: Markup, pressed: boolean, content: Markup | string): Markup =>
  html`<button type="button" ${attrs} aria-pressed="${String(pressed)}">${content}</button>`;

const modes = (isEditing: boolean): Part =>
  part('modes')`<div class="universe-placement-mode" role="group" aria-label="Mode du salon">${choice(
    html`data-placement-mode="visit"`,
    !isEditing,
    'Visiter',
  )}${choice(html`data-placement-mode="edit"`, isEditing, 'Aménager')}</div>`;

/**
 * With nothing inspected the salon counts as shown, so exactly one of the two view buttons is
 * pressed.
 */
const isAlone = () => state.studio.libraryInspect?.mode === 'object';

/** A salon without the object that the page speaks of has a view to come back to all the same. */
const mayRecentre = (item: LibraryItem | undefined) =>
  canRecenter(item) || (item?.kind === 'cards' && !isAlone());

function views(item: LibraryItem | undefined): Part {
  return part('views')`<div class="universe-view-controls" role="group" aria-label="Point de vue">${choice(
    html`data-universe-view="room"`,
    !isAlone(),
    html`${icon('home')}<span>Salon</span>`,
  )}${choice(
    html`data-universe-view="object"${!item && html` disabled`}`,
    isAlone(),
    html`${icon('eye')}<span>Objet</span>`,
  )}${iconButton(
    'Recentrer la vue',
    'refresh',
    html`data-universe-recenter${!mayRecentre(item) && html` disabled`}`,
  )}</div>`;
}

/**
 * While arranging, it opens the layout, because the panel has no tab for choices then.
 */
const opener = (isEditing: boolean): Part =>
  part(
    'opener',
  )`<button type="button" class="btn universe-open-panel" data-universe-tab="${isEditing ? 'layout' : 'choose'}">${icon('layers')}${
    isEditing ? 'Disposition' : 'Personnaliser'
  }</button>`;

type Panel = UniverseUI['panel'];

function panel(item: LibraryItem | undefined, isEditing: boolean): Part {
  const ui = universeUI();
  // The layout has a tab only while arranging. A panel name left over from it is put right here,
  // before the tabs, the content and the scroll key read it.
  if (ui.panel === 'layout' && !isEditing) ui.panel = 'choose';
  const tabs: [Panel, string, string][] = [
    isEditing ? ['layout', 'palette', 'Disposition'] : ['choose', 'layers', 'Objets'],
    ['settings', 'settings', 'Réglages'],
    ['presets', 'home', 'Ambiances'],
  ];
  // These are functions so that only the panel on show is built.
  const content = {
    layout: () => [roomEditorPanel()],
    choose: choicesPanel,
    settings: () => settingsPanel(item),
    presets: presetsPanel,
  };
  // The list is a part named by its scroll key, such as "choose|atelier-tables|all|all" with the
  // first tools. Another collection or filter therefore gives it another name, while the tabs and
  // the save bar keep theirs.
  return part('panel')`<aside class="universe-panel" aria-label="Choix et réglages">${[
    part('tabs')`<header><div class="universe-tabs" role="group" aria-label="Personnalisation">${tabs.map(
      ([name, symbol, text]) =>
        choice(
          html`data-universe-tab="${name}"`,
          ui.panel === name,
          html`${icon(symbol)}<span>${text}</span>`,
        ),
    )}</div>${iconButton('Réduire les outils', 'close', html`data-universe-close`)}</header>`,
    part(
      scrollKey(),
    )`<div class="universe-panel-scroll${ui.panel === 'choose' && ' choosing'}">${content[ui.panel]()}</div>`,
    saveBar(),
  ]}</aside>`;
}

/**
 * Only the given fields change: closing the panel leaves the collection, the filters and the
 * search as they were.
 */
const show = (change: Partial<UniverseUI>): void => {
  Object.assign(universeUI(), change);
  emit('korvane-refresh');
};

function look(view: string): void {
  const item = focusUniverseObject();
  // Choosing a view ends the arranging, and the layout panel has to go with it.
  if (isArranging()) {
    state.studio.roomLayoutUI!.editing = false;
    universeUI().panel = 'choose';
  }
  // Every view name but 'object' means the room. The last argument is then true, which makes
  // inspect clear the single model; for 'object' it is false, and inspect looks up the model's
  // descriptor.
  if (item) inspect(item, view === 'object' ? 'object' : 'room', view !== 'object');
  emit('korvane-refresh');
}

function recentre(): void {
  const item = focusUniverseObject();
  // The same test that disables the button, made again for the object that is in focus now.
  if (!item || !mayRecentre(item)) return;
  const command = recentreCommand(item);
  // The object's own command is used only while the object is in view. Otherwise, or when it has
  // no such command, the camera itself goes back, to the room or to the object according to
  // modelContext.
  if (command && isInView(item))
    libraryCommand(command.tool.action ?? command.key, { objectId: item.id, toolKey: command.key });
  else studioCommand('camera', { view: state.studio.modelContext ? 'room' : 'object' });
}

registerControls({
  // The cast rests on the buttons drawn above, which name only 'layout', 'choose', 'settings' and
  // 'presets'. Opening belongs to it, because the button of the closed panel uses this control
  // too.
  universeTab: (name) => show({ panel: name as Panel, open: true }),
  universeClose: () => show({ open: false }),
  universeBack: () => hub.back(),
  universeView: look,
  universeRecenter: recentre,
});
