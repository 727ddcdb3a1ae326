/*
 * Turns a catalogue item into the message of its preview, opens a page that shows it in a frame,
 * and photographs it there once the studio reports `configured`. `photograph` then takes one of
 * two ways: without a side it renders the room from inside, with one it fits the camera to the
 * single piece and hands over to `cutOut`. Both return bare base64 of a PNG. `cutOut` must be on
 * the frame's own `window`, not just on that of the page around it.
 */
import type { Page } from '@playwright/test';
import type * as THREE from 'three';
import { legacyObjectPreview } from '../../shared/legacy-preview';
import type { ModelChoice } from '../../shared/object-library-categories';
import type { StudioMessage } from '../../shared/protocol/studio';
import type { StudioPage } from '../../studios/page';
import type {} from '../../studios/runtime/offers';

/**
 * A direction from the piece towards the camera. Only the proportions count, because the distance
 * is set later from the size of the piece.
 */
type Eye = [x: number, y: number, z: number];

/** From where a piece is seen best; most are looked at a little from above. */
const SIDES: Record<string, Eye> = {
  carpet: [0, 0.95, 1],
  curtains: [0, 0.05, 1],
  frame: [0.3, 0.05, 1],
  sconces: [0.45, 0.1, 1],
  books: [0.6, 0.75, 1],
};

/** Runs in the frame. A piece is cut out; a room is a picture from inside, with everything of the table out of sight. */
function photograph(side: Eye | null): string {
  const page = window as unknown as StudioPage;
  const { scene, camera, cutOut } = page as StudioPage & Window;
  const renderer = page.renderer!;
  const room = page.kvNaturalRoomRoot!;
  const size = { width: 1200, height: 900 };
  renderer.setPixelRatio(1);
  renderer.setSize(size.width, size.height);
  camera.clearViewOffset();
  camera.aspect = size.width / size.height;
  // At density 0 the fog adds nothing, however far away the camera stands.
  (scene.fog as THREE.FogExp2).density = 0;
  for (const child of scene.children) if (!('isLight' in child) && child !== room) child.visible = false;
  // The table is out of sight, and so is its shadow.
  room.traverse((part) => {
    if (part.name === 'Ombre de la table') part.visible = false;
  });
  // The corners below go through the stored `matrixWorld` of each mesh, so parents and children
  // must be up to date first.
  room.updateWorldMatrix(true, true);

  if (!side) {
    camera.fov = 50;
    camera.near = 0.05;
    camera.updateProjectionMatrix();
    // Both points are in the room's own coordinates. Cloning the camera's position is just a way
    // to get a vector, as `three` is imported here for its types alone.
    camera.position.copy(room.localToWorld(camera.position.clone().set(6.4, 2.5, 5.8)));
    camera.lookAt(room.localToWorld(camera.position.clone().set(-1.2, 0.6, -5)));
    camera.updateMatrixWorld();
    renderer.render(scene, camera);
    const picture = document.createElement('canvas');
    Object.assign(picture, { width: 600, height: 450 });
    const pen = picture.getContext('2d')!;
    pen.imageSmoothingQuality = 'high';
    // The frame of 1200 by 900 is drawn at half its size, which smooths the edges.
    pen.drawImage(renderer.domElement, 0, 0, 600, 450);
    return picture.toDataURL('image/png').split(',')[1]!;
  }

  const piece = room.children.find(({ name }) => name.startsWith('Aperçu du modèle'))!;
  for (const child of room.children) if (!('isLight' in child)) child.visible = child === piece;
  const corners: THREE.Vector3[] = [];
  piece.traverseVisible((node) => {
    const { geometry, matrixWorld } = node as THREE.Mesh;
    if (!geometry) return;
    geometry.computeBoundingBox();
    // The box is in the mesh's own coordinates, so all eight corners are transformed: after a
    // rotation, the two extremes alone would no longer enclose it.
    const { min, max } = geometry.boundingBox!;
    for (const x of [min.x, max.x])
      for (const y of [min.y, max.y])
        for (const z of [min.z, max.z]) corners.push(min.clone().set(x, y, z).applyMatrix4(matrixWorld));
  });
  // `min` and `max` change the vector they are called on, hence the clones. At least one visible
  // mesh is needed, or there is no first corner.
  const low = corners.reduce((sum, corner) => sum.min(corner), corners[0]!.clone());
  const high = corners.reduce((sum, corner) => sum.max(corner), corners[0]!.clone());
  const middle = low.clone().add(high).divideScalar(2);
  // Half the diagonal is the radius of a sphere around the whole box, so the piece fits from
  // whichever side it is seen.
  const reach = high.distanceTo(low) / 2;
  camera.fov = 24;
  camera.near = reach / 10;
  camera.far = reach * 100;
  camera.updateProjectionMatrix();
  // 12 degrees is half the field of view. For a reach of 1 the sphere would touch the upper and
  // lower edges at 1 / sin 12° = 4.81; the factor 1.08 moves the camera back to 5.19 and leaves a
  // margin.
  const away = low
    .clone()
    .set(...side)
    .setLength((1.08 * reach) / Math.sin((12 * Math.PI) / 180));
  camera.position.copy(middle).add(away);
  camera.lookAt(middle);
  return cutOut(renderer, scene, camera);
}

/** One object of the older catalogue, as its own preview shows it. */
export async function photographPiece(page: Page, address: string, item: ModelChoice): Promise<string> {
  const preview = legacyObjectPreview({ ...item, kind: item.category });
  if (preview?.source !== 'korvane-studio') throw new Error(`Nothing shows ${item.id}`);
  // `theme` travels as plain text and the other fields as JSON, so it is taken out before they are
  // encoded.
  const { source: _, action: __, theme, ...fields } = preview.message;
  const wanted = Object.entries(fields).map(([name, value]): [string, string] => [
    name,
    JSON.stringify(value),
  ]);
  const { collection } = preview;
  const query = new URLSearchParams([['collection', collection], ['theme', String(theme)], ...wanted]);
  await page.goto(`${address}/tests/pages/studio.html?${query}`);
  await page.waitForFunction(
    () => {
      const { said } = window as unknown as { said: StudioMessage[] };
      const refused = said.find(({ type }) => type === 'error');
      // Throwing ends the wait at once with the studio's own message, instead of letting the three
      // minutes run out.
      if (refused) throw new Error(JSON.stringify(refused));
      return said.some(({ type }) => type === 'configured');
    },
    null,
    { polling: 200, timeout: 180_000 },
  );
  const isRoom = item.category === 'interior' || item.category === 'exterior';
  const side: Eye = SIDES[item.category] ?? [0.55, 0.42, 1];
  // The first frame is the page itself; the second holds the studio.
  return page.frames()[1]!.evaluate(photograph, isRoom ? null : side);
}
