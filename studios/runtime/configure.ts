/*
 * Turns one configuration from the application into a finished picture and answers with
 * 'configured' or 'error'. Settings go first into the shared bridge and page, then the library is
 * configured, and its result helps decide the room and how the picture is drawn. Several steps
 * wait, so a newer call can overtake an older one; a sequence number on the bridge lets the older
 * one stop without answering.
 */
import * as THREE from 'three';
import type { StudioConfiguration, ThemeKey } from '../../shared/protocol/studio';
import { page } from '../page';
import { allPainted } from '../tables/materials/later';
import { cameraView } from './camera-views';
import { assertGraphics } from './graphics-loss';
import { isTheme } from './lazy-tables';
import { effects, tuning } from './look';
import { ensureNaturalContext } from './natural-context';
import type { LibraryContext } from './offers';
import { drawNow, drawPlainly, finished, renderStill, renderStillSoon, withoutPictures } from './rendering';
import { messageOf, send } from './send';
import { drawInPeace } from './shaders';
import { bridge, currentTable, keepPace, stopGlide } from './state';
import { clearLegacyNavigation, legacyNavigationBounds } from './view-limits';

const libraryContext = (): LibraryContext => ({
  THREE,
  scene: page.scene,
  camera: page.camera,
  renderer: page.renderer!,
  controls: page.controls,
  tableModels: page.tableModels,
  currentTheme: page.currentTheme,
  rootTableGroup: page.rootTableGroup,
  emit: send,
  stopCameraTransition: stopGlide,
});

export const builtTables = () => Object.keys(page.tableModels) as ThemeKey[];

function takeSettings(wanted: StudioConfiguration): void {
  bridge.visitMode = Boolean(wanted.visit);
  bridge.universeMode = Boolean(wanted.universe);
  bridge.libraryDefinitions = wanted.library?.models ?? [];
  if (isTheme(wanted.theme) && wanted.theme !== page.currentTheme) page.switchTableTheme(wanted.theme, true);

  // A message without a mode keeps the last one, while a missing reduceMotion counts as false.
  bridge.mode = wanted.mode ?? bridge.mode;
  bridge.reduceMotion = Boolean(wanted.reduceMotion);
  page.kvSeatRoster = wanted.playerIds ?? [];
  // Without a seatKey the seating is known by its players: 'a' and 'b' give 'a|b'.
  page.kvGameSeatKey = wanted.seatKey || page.kvSeatRoster.join('|');
  if (bridge.mode === 'game') {
    const table = currentTable();
    table?.scale.setScalar(1);
    table?.updateMatrixWorld(true);
  }
  bridge.appActive = wanted.active !== false;
  page.kvStudioGraphicsQuality?.(wanted.graphics);
  page.kvStudioFrameRate?.(wanted.graphics === 'economy' ? 24 : 30);
  // Only this call sees cardMotion as false; the bridge keeps its own value, which build reads
  // later.
  keepPace({ ...bridge, cardMotion: false });
  tuning(wanted.values);
}

async function build(wanted: StudioConfiguration, isLatest: () => boolean): Promise<void> {
  assertGraphics(page.renderer!);
  clearLegacyNavigation();
  // A drag still running has hidden shadows and coarsened the canvas, so it ends before the
  // settings change.
  page.kvStudioEndInteraction?.();
  page.kvPlacementRestore?.();
  takeSettings(wanted);

  const library = await page.kvLibraryConfigure?.(libraryContext(), wanted);
  // A newer configuration may have begun during the wait; going on would mix its settings on the
  // bridge with this one's library.
  if (!isLatest()) return;
  const table = library?.active && page.kvLibraryState?.table;
  // A composed table brings its own light.
  drawPlainly('composition', Boolean(library?.active && (library.inspect || table)));

  const decor = (library?.active ? library.naturalDecor : wanted.decor) ?? {};
  const inspect = library?.active ? null : (wanted.inspect ?? null);
  const size = library?.naturalSize ?? 1;
  const modelSettings =
    wanted.library?.settings ?? wanted.library?.salon?.modelSettings ?? wanted.decor?.modelSettings ?? {};
  await page.kvNaturalRoom?.(
    page.scene,
    {
      ...decor,
      ...{ modelSettings, inspect, size },
      game: bridge.mode === 'game',
      table: table || page.currentTheme,
    },
    page.kvLibraryTable ?? currentTable(),
    page.camera,
    page.renderer!,
  );
  if (!isLatest()) return;

  ensureNaturalContext();
  page.kvLibraryNaturalReady?.();
  withoutPictures(() => page.kvConfigurePlacement?.(libraryContext(), wanted, renderStillSoon));
  if (page.gameplayGroup) page.gameplayGroup.visible = false;
  // Outside a game cameraView is called only if a view or mode came along; a mode alone gives
  // 'orbit', or 'object' when something is inspected.
  if (bridge.mode === 'game') cameraView('game');
  else if (wanted.view || wanted.mode) cameraView(wanted.inspect ? 'object' : wanted.view || 'orbit');
  legacyNavigationBounds();
  // Spread last, these win over the wanted effects; without inspect nothing is added.
  const still = wanted.inspect && { particles: false, godrays: false, dynamicLight: false };
  effects({ ...wanted.effects, ...still });

  const { mode, reduceMotion, cardMotion } = bridge;
  const isStill = mode === 'game' || reduceMotion || cardMotion || (library?.active && library.changed);
  // The page's own loop would wait for the graphics card.
  page.kvStudioRunning?.(false);
  await allPainted();
  await drawInPeace(isStill ? renderStill : drawNow, isLatest);
  // A game has its own veil, which waits for the card.
  if (bridge.mode !== 'game') await finished();
  if (!isLatest()) return;
  assertGraphics(page.renderer!);
  keepPace();
  send('configured', {
    requestId: wanted.requestId,
    theme: page.currentTheme,
    mode: bridge.mode,
    models: builtTables(),
    interior: wanted.library?.salon?.interior ?? wanted.decor?.interior ?? 'studio',
    library: page.kvLibraryState ?? null,
  });
}

/** Shows what the application wants to see. Only the latest of several answers, whether it succeeds or fails. */
export async function configure(wanted: StudioConfiguration): Promise<void> {
  // If call 4 starts while call 3 waits, the number becomes 4 and call 3 sees at its next check
  // that it is out of date.
  const number = ++bridge.configSequence;
  const isLatest = () => number === bridge.configSequence;
  try {
    await build(wanted, isLatest);
  } catch (error) {
    // An overtaken call fails silently, since its error no longer concerns what the application
    // asked for last.
    if (isLatest()) send('error', { message: messageOf(error) });
  }
}
