/*
 * Shows an item of the older catalogue in one of two ways: flat kinds become a picture drawn by
 * the viewer's own engine, other kinds get a nested page. Either way the old content is released
 * before `shownId` is set, because releasing clears it.
 */
import { legacyObjectPreview } from '../../shared/legacy-preview';
import { applyAppearance } from './appearance';
import { createArtwork, loadArtwork } from './artwork';
import { drawFrame, ensureEngine } from './engine';
import { openNestedPage } from './nested-page';
import { releaseAll, releaseObject } from './release';
import { report, type ShownItem, viewer } from './state';

const FLAT = ['back', 'mascot'];

/** Objects from before the prepared models: they are pictures, or stand in the page that always showed them. */
export async function showOlderObject(
  item: ShownItem,
  hasChanged: boolean,
  isWanted: () => boolean,
): Promise<void> {
  if (FLAT.includes(item.kind)) {
    if (hasChanged || !viewer.object) {
      // The old object stays on screen while the picture loads. If another configuration has taken
      // over meanwhile, the texture belongs to no object yet and must be disposed of here.
      const texture = await loadArtwork(item);
      if (!isWanted()) return texture.dispose();
      releaseObject();
      const { scene } = ensureEngine();
      viewer.object = createArtwork(item, texture);
      scene.add(viewer.object.root);
      viewer.shownId = item.id;
      applyAppearance({ reframe: true });
      drawFrame();
    }
    document.body.dataset.modelId = item.id;
    report({ type: 'configured', id: item.id });
    return;
  }
  // The same item in an open page just gets its new settings, without loading the frame again.
  if (!hasChanged && viewer.nested) return viewer.nested.configure();
  releaseAll();
  const descriptor = legacyObjectPreview(item);
  if (!descriptor) throw new Error('Cette référence historique ne possède pas de modèle 3D sélectionnable.');
  viewer.shownId = item.id;
  document.body.dataset.modelId = item.id;
  viewer.nested = openNestedPage(item, descriptor);
}
