/*
 * Draws an overlay of wire markers in the scene with a DOM label for each. The overlay is built
 * once and hidden; the toggle shows or hides the markers and their labels together, and
 * placeSocketLabels lays the labels over the markers in each frame while the overlay is on. It
 * must be built before either of the others has work to do, since both rely on what it leaves on
 * page.
 */
import * as THREE from 'three';
import { interactive as page } from '../../page';
import { find, mark } from '../panels';

/** Shows where cards and props stand on every one of the tables. */
export function buildSocketsOverlay(): void {
  const { deckPlayer, timerProp, currencyProp } = page.UNIVERSAL_SOCKETS;
  const markers: [label: string, at: THREE.Vector3, colour: number][] = [
    ['Socket_Deck_Player', deckPlayer, 0x38bdf8],
    ['Socket_Timer', timerProp, 0xfacc15],
    ['Socket_Currency', currencyProp, 0x4ade80],
    ['Playfield_Center (Y=0)', new THREE.Vector3(0, 0.08, 0), 0xf43f5e],
  ];
  const zone = new THREE.LineSegments(
    new THREE.EdgesGeometry(new THREE.BoxGeometry(3.4, 0.04, 2.15)),
    new THREE.LineBasicMaterial({ color: 0x38bdf8 }),
  );
  zone.position.y = 0.05;
  page.socketsHelperGroup = new THREE.Group().add(zone);
  page.socketsHelperGroup.visible = false;
  page.socketDOMLabels = markers.map(([label, at, color]) => {
    const marker = new THREE.LineSegments(
      new THREE.EdgesGeometry(new THREE.OctahedronGeometry(0.11)),
      new THREE.LineBasicMaterial({ color }),
    );
    // The height is raised on the marker's own vector, so the shared socket stays as it is. The
    // centre at 0.08 gets its marker at 0.36.
    marker.position.copy(at).setY(at.y + 0.28);
    page.socketsHelperGroup.add(marker);
    const element = document.createElement('div');
    element.className = 'socket-label';
    element.textContent = label;
    find('sockets-overlay-container')!.append(element);
    // This position is local to rootTableGroup but is later projected as a world position, so the
    // two agree only while that group is neither moved, turned nor scaled.
    return { element, position: marker.position.clone() };
  });
  page.rootTableGroup.add(page.socketsHelperGroup);
}

page.toggleSocketsOverlay = () => {
  page.showSockets = !page.showSockets;
  page.socketsHelperGroup.visible = page.showSockets;
  find('sockets-overlay-container')!.classList.toggle('hidden', !page.showSockets);
  mark('sockets', page.showSockets);
};

export function placeSocketLabels(): void {
  if (!page.showSockets) return;
  const seen = new THREE.Vector3();
  for (const { element, position } of page.socketDOMLabels) {
    // Projection gives -1 to 1 across the view, with y pointing up while CSS counts down. In a
    // window of 1000 by 800, a point at (0.5, 0.5) lands at left 750 and top 200.
    seen.copy(position).project(page.camera);
    element.style.left = `${(seen.x * 0.5 + 0.5) * innerWidth}px`;
    element.style.top = `${(0.5 - seen.y * 0.5) * innerHeight}px`;
    // A point behind the camera also projects to some place on the screen, but with a depth above
    // 1, so its label is made transparent.
    element.style.opacity = seen.z < 1 ? '1' : '0';
  }
}
