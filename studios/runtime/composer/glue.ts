/*
 * Installs the page's entry points for two module-level singletons, the composer and the arranging
 * state around the placement controller. Before its singleton exists or after it is disposed of, a
 * call that does not create it does nothing and yields undefined or false. The two meet in the
 * placement command, which takes the layout out, lets the composer react and then puts the layout
 * back.
 */
import type { StudioConfiguration } from '../../../shared/protocol/studio';
import { page } from '../../page';
import type { LibraryContext } from '../offers';
import { createPlacementController, type PlacementController } from '../placement/controller';
import { createLibraryComposer, type LibraryComposer } from './composer';
import { libraryViewport } from './free-rectangle';
import { normalizeLibrarySettings } from './library-settings';

// The rest of the page reaches composer and editor through these functions. Both are made when they are first needed.

let composer: LibraryComposer | undefined;

page.kvLibraryConfigure = async (context, wanted) => {
  composer ??= createLibraryComposer(context);
  return composer.configure(context, wanted);
};
page.kvLibrarySettings = (id, values) => composer?.settings(id, values);
page.kvLibraryCommand = (key, payload) =>
  composer?.command(key, payload) as Record<string, unknown> | undefined;
page.kvLibraryCamera = (view) => composer?.cameraView(view) ?? false;
page.kvLibraryBeforeRender = () => composer?.beforeRender();
page.kvLibraryNaturalReady = () => composer?.naturalReady();
page.kvLibraryNormalizeSettings = normalizeLibrarySettings;
page.kvLibraryViewportFrame = () => libraryViewport();
page.kvLibraryDispose = () => {
  composer?.dispose();
  composer = undefined;
};

interface Arranging {
  controller: PlacementController;
  context: LibraryContext;
  wanted: StudioConfiguration;
  draw: () => void;
}
let arranging: Arranging | undefined;

page.kvConfigurePlacement = (context, wanted, draw) => {
  if (!arranging) {
    // The controller keeps this one object, and later calls copy their context into it, so the
    // controller need not be made anew. Its callback likewise looks up `arranging` at each call
    // and so reaches the latest `draw`.
    const own = { ...context };
    const controller = createPlacementController(own, () => arranging?.draw());
    arranging = { controller, context: own, wanted, draw };
  }
  Object.assign(arranging, { wanted, draw });
  Object.assign(arranging.context, context);
  arranging.controller.configure(wanted);
};
page.kvPlacementRestore = () => arranging?.controller.restore();
page.kvPlacementSuspend = () => {
  // The snapshot has to come before the restore, or it would no longer describe the arranged
  // pieces.
  const layout = arranging?.controller.snapshot();
  arranging?.controller.restore();
  return layout;
};
page.kvPlacementResume = (decorLayout) => {
  if (!decorLayout || !arranging) return;
  const { controller, wanted, draw } = arranging;
  const { library, placement } = wanted;
  // The merged configuration is stored as well, so that a later resume starts from this layout and
  // not from the older one.
  arranging.wanted = {
    ...wanted,
    // What is selected by now stays selected.
    ...(placement && { placement: { ...placement, selected: '' } }),
    ...(library && { library: { ...library, salon: { ...library.salon, decorLayout } } }),
  };
  controller.configure(arranging.wanted);
  draw();
};
page.kvPlacementCommand = (step) => {
  const isDone = arranging?.controller.command(step) ?? false;
  // What counts as placed decides where the furnished room has a piece.
  if (isDone && ['layout', 'reset'].includes(step.operation)) {
    // The order matters: the composer gets the layout while the controller's arrangement is
    // lifted, and only then is it applied again. Without a layout, the resume returns at once.
    const layout = page.kvPlacementSuspend?.();
    composer?.naturalReady(layout);
    page.kvPlacementResume?.(layout);
  }
  return isDone;
};
page.kvPlacementDispose = () => {
  arranging?.controller.dispose();
  arranging = undefined;
};
