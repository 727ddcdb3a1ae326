/*
 * Listens to the page in the 3D frame and passes on what the player and the application want from
 * it. Messages of that page go through one listener, which checks where they come from and picks
 * an entry of the handler table by type. The handlers write settings into the edited salon, or
 * update the shared studio state, and then start a layout or a synchronisation. The other way,
 * buttons and application events become camera, motion and activity messages. Emptying
 * studio.applied, here as elsewhere, marks the picture in the frame as no longer matching the last
 * confirmed configuration.
 */
import { STUDIO_TABLES } from '../../../shared/catalog';
import { normalizeModelSettings } from '../../../shared/object-library';
import type { FromViewer } from '../../../shared/protocol/object-viewer';
import type { StudioMessage } from '../../../shared/protocol/studio';
import { clamp, isRecord } from '../../../shared/values';
import { registerControls } from '../../core/actions';
import { emit, on } from '../../core/events';
import { displaySalon } from '../../core/game-salon';
import { cosmeticStatus, ownSalon } from '../../core/rights';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { libraryModel, libraryTools } from '../../library/library';
import { editedSalon, keepSalon, setTableLook } from '../edited-salon';
import '../room-views';
import { closeAdvancedStudio, openAdvancedStudio } from './all-settings';
import { showFailure } from './failure';
import { forgetViewport, position } from './position';
import { forgetPreparation } from './prepared-library';
import { syncExactStudio } from './studio-frame';
import { askForRoom, layoutPlayers } from './studio-overlay';
import { message, studio, studioCommand, studioWindow, tellActive } from './studio-state';

type Report = StudioMessage | FromViewer;
type Handlers = { [Type in Report['type']]?: (report: Extract<Report, { type: Type }>) => unknown };

const MOST_SCROLL = 250;

const isOnUniverse = () => state.page.route === 'salon' && studio.host?.dataset.room3d === 'universe';

/** The frame has changed an object by itself; the salon takes that over. */
function keepSettings({ id, values }: Extract<Report, { type: 'object-settings' | 'change' }>): void {
  const item = libraryModel(id);
  if (!item || state.page.route !== 'salon') return;
  const settings = normalizeModelSettings(item, values, libraryTools(item.id));
  const salon = editedSalon();
  salon.modelSettings = { ...salon.modelSettings, [item.id]: settings };
  studio.applied = '';
  emit('korvane-object-settings', { id: item.id, values: settings });
  keepSalon();
}

function selectObject(id: string): void {
  if (libraryModel(id)) emit('korvane-select-object', { id });
}

/**
 * Anything that isn't a number counts as 0, and a large jump is cut: 900 becomes 250, -900 becomes
 * -250.
 */
const scrolled = (delta: unknown) => clamp(Number(delta) || 0, -MOST_SCROLL, MOST_SCROLL);

/** Settings of a whole table, made in the frame's own panels. */
function keepTableSettings(report: Extract<Report, { type: 'settingschanged' }>): void {
  // The report carries no table id, so the table is found by its page and theme together.
  const table = STUDIO_TABLES.find(
    ({ studio }) => studio.collection === report.collection && studio.theme === report.theme,
  );
  if (!table) return;
  if (cosmeticStatus(table.id) === 'removed') {
    toast('Cette table a été retirée du jeu.', 'error');
    studio.applied = '';
    void syncExactStudio();
    return;
  }
  // A report about another table than the displayed one counts only while all settings are open.
  // It then goes into a preview, cloned from the player's own salon unless there already is one,
  // so that the own salon keeps its table.
  if (table.id !== displaySalon().table) {
    if (!studio.isAdvanced) return;
    state.studio.preview ??= structuredClone(ownSalon());
    state.studio.preview.table = table.id;
  }
  setTableLook(editedSalon(), table.id, {
    tuning: report.values as Record<string, number>,
    effects: report.effects as Record<string, boolean>,
  });
  studio.table = table;
  studio.applied = '';
  keepSalon();
}

/**
 * The event keeps the report's type in its name: placement-change goes out as
 * korvane-placement-change.
 */
const placement = (report: Extract<Report, { type: `placement-${string}` }>) => {
  if (isOnUniverse()) emit(`korvane-${report.type}`, report as never);
};

/** The frame no longer shows what it was told. */
function forgetPicture(): void {
  studio.applied = '';
  studio.isTableReady = false;
  // Settled before it is dropped: whoever awaits this answer would otherwise hang until the time
  // limit.
  studio.applying?.settle(false);
  studio.applying = undefined;
  forgetViewport();
}

/** The page has begun anew, or answers after all when the player was told that it doesn't. */
function comeBack(isAnew = false): void {
  const { host } = studio;
  if (!host?.isConnected || !(isAnew || host.dataset.error)) return;
  // In a game the synchronisation stops early while this mark stands, so it has to go first.
  delete host.dataset.error;
  void syncExactStudio();
}

const HANDLERS: Handlers = {
  'placement-state': placement,
  'placement-change': placement,
  'placement-notice': placement,
  change: keepSettings,
  'object-settings': keepSettings,
  'select-model': ({ id }) => selectObject(id),
  'host-action': ({ action, id }) => action === 'selectModel' && selectObject(id),
  'seat-layout'(seats) {
    // A layout for another theme or other players is out of date. The order counts too: a roster
    // of a|b doesn't accept seats for b|a.
    if (seats.theme !== studio.table?.studio.theme || seats.playerIds.join('|') !== studio.roster.join('|'))
      return;
    studio.seats = seats;
    layoutPlayers();
  },
  'page-scroll'({ deltaX, deltaY }) {
    if (studio.isAdvanced || studio.host?.dataset.room3d === 'universe') return;
    scrollBy({ left: scrolled(deltaX), top: scrolled(deltaY), behavior: 'instant' });
  },
  notice: ({ message }) => toast(message),
  closeadvanced: closeAdvancedStudio,
  settingschanged: keepTableSettings,
  ready() {
    // The page starts anew when it gets back the graphics that it had lost.
    const isAgain = studio.isLoaded;
    if (isAgain) forgetPicture();
    studio.isLoaded = true;
    studio.failure = undefined;
    // Lets the waiting synchronisation go on to configure the page. If the time limit has already
    // passed, this changes nothing, and comeBack starts a new synchronisation instead.
    studio.loading?.settle(true);
    comeBack(isAgain);
  },
  error({ message, action }) {
    if (action) {
      // Only this one thing could not be done.
      toast(message, 'error');
      return;
    }
    forgetPicture();
    showFailure('La vue 3D est indisponible.');
    studio.loading?.settle(false);
  },
  configured(report) {
    // With request 5 as the latest, a late answer to request 4 is dropped.
    if (report.requestId !== studio.requestId) return;
    if ('interior' in report) studio.appliedInterior = report.interior;
    if (studio.applying) studio.applying.settle(true);
    else comeBack();
  },
};

addEventListener('message', ({ source, origin, data }: MessageEvent) => {
  // Messages of a frame that has since been replaced end here. The source is tested by itself
  // because a missing one is null, as is the window of a frame outside the document, and the two
  // would match.
  if (!source || source !== studio.frame?.contentWindow || origin !== location.origin || !isRecord(data))
    return;
  if (data.source !== 'korvane-studio' && data.source !== 'korvane-object-preview') return;
  const { type } = data;
  // Only the table's own keys count; a type such as "toString" would otherwise find an inherited
  // function.
  if (typeof type !== 'string' || !Object.hasOwn(HANDLERS, type)) return;
  (HANDLERS[type as Report['type']] as (report: unknown) => unknown)(data);
});

registerControls({
  studioAction(action, control) {
    if (action === 'reload') reload();
    else if (action === 'advanced') openAdvancedStudio();
    else if (action === 'camera') showFrom(control);
    else studioCommand(action as 'rotate');
  },
  studioClose: closeAdvancedStudio,
  visitCamera(way, control) {
    if (way !== 'pan') {
      // The two factors undo one another: 0.75 × 1.333333 is almost exactly 1.
      message('navigate', { zoom: way === 'zoom-in' ? 0.75 : 1.333333 });
      return;
    }
    // The button itself holds the state: a missing aria-pressed counts as off, so the first press
    // turns panning on.
    const pan = control.ariaPressed !== 'true';
    control.ariaPressed = String(pan);
    message('navigate', { pan });
  },
});

function reload(): void {
  askForRoom();
  // An empty collection differs from whatever page is wanted, which makes the synchronisation load
  // the frame anew. The request for the room above lets the game move there even during the
  // player's own turn.
  studio.collection = '';
  forgetPreparation();
  delete studio.host?.dataset.error;
  delete studio.host?.dataset.ready;
  void syncExactStudio();
}

/** Phones take the graphics from pages that nobody looks at: whoever comes back need not ask for them. */
document.addEventListener('visibilitychange', () => {
  if (!document.hidden && studio.failure) reload();
});

function showFrom(control: HTMLElement): void {
  const view = control.dataset.view as 'room';
  if (studio.host) studio.host.dataset.studioView = view;
  state.studio.studioRoomView = view === 'room';
  studioCommand('camera', { view });
  for (const button of document.querySelectorAll('[data-studio-action="camera"]'))
    button.ariaPressed = String(button === control);
}

const ROOM_VIEWS: Record<string, 'top' | 'detail' | 'orbit'> = { top: 'top', back: 'detail', front: 'orbit' };

on('korvane-room-view', (name) => {
  const pan = document.querySelector('[data-visit-camera="pan"]');
  if (pan) pan.ariaPressed = 'false';
  // Names outside the table, left included, fall back to the room on a visit and to the orbit
  // elsewhere.
  const view = Object.hasOwn(ROOM_VIEWS, name)
    ? ROOM_VIEWS[name]!
    : state.page.route === 'visit'
      ? 'room'
      : 'orbit';
  studioCommand('camera', { view });
});

on('korvane-card-motion', (moving) => {
  // A direct call takes effect at once, whereas a posted message arrives later. Before the page is
  // loaded, the message is dropped as well.
  const flying = studio.isLoaded && studioWindow()?.kvStudioCardMotion;
  if (flying) flying(moving);
  else message('card-motion', { value: moving });
});

document.addEventListener('visibilitychange', tellActive);
on('korvane-application-active', tellActive);
on('korvane-application-hidden', tellActive);
addEventListener('resize', position);
// Scroll events of inner elements don't bubble; capturing them here keeps the frame over its host
// when one of those scrolls.
addEventListener('scroll', position, { capture: true, passive: true });
addEventListener('online', forgetPreparation);
void document.fonts?.ready.then(() => layoutPlayers());
