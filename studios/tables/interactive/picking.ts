import { type Object3D, Raycaster, Vector2 } from 'three';
import { type DealtCard, interactive as page } from '../../page';

/** A press that moves further turns the table. */
const TAP = 6;

/** The deck or the dealt card under the pointer. Inside the application nobody sees them, and no tap may find them. */
function find({ clientX, clientY }: PointerEvent): Object3D | null {
  if (!page.gameplayGroup.visible) return null;
  page.mouse.set((2 * clientX) / innerWidth - 1, 1 - (2 * clientY) / innerHeight);
  page.raycaster.setFromCamera(page.mouse, page.camera);
  const nearest = page.raycaster.intersectObject(page.gameplayGroup, true)[0]?.object;
  return nearest && (nearest.userData.isDeck || nearest.userData.card) ? nearest : null;
}

export function listenToPointer(canvas: HTMLCanvasElement): void {
  page.raycaster = new Raycaster();
  page.mouse = new Vector2();
  const pressed = new Vector2();
  canvas.addEventListener('pointerdown', (event) => pressed.set(event.clientX, event.clientY));
  canvas.addEventListener('pointermove', (event) => {
    page.hoveredObject = find(event);
    canvas.style.cursor = page.hoveredObject ? 'pointer' : '';
  });
  canvas.addEventListener('pointerup', (event) => {
    if (pressed.distanceTo(new Vector2(event.clientX, event.clientY)) > TAP) return;
    const object = find(event);
    const card: DealtCard | undefined = object?.userData.card;
    if (card) {
      page.flipSingleCard(card);
      page.showToast('Carte retournée !');
    } else if (object) page.dealNextCard();
  });
}
