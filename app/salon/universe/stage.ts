import { icon } from '../../kit';
import { type Part, part } from '../../kit/parts';
import './stage.css';

/** Turn this on once the frame shows whole salons; until then the pictures of their objects stand for them. */
const IS_SALON_IN_3D_READY = false;

let hasWebGL: boolean | undefined;

function askForWebGL(): boolean {
  const context = document.createElement('canvas').getContext('webgl');
  context?.getExtension('WEBGL_lose_context')?.loseContext();
  return context !== null;
}

/** Where the 3D view finds its place, on devices that can draw one; the salon's pictures lie beneath. */
export function salonStage(screen: 'universe' | 'visit', waiting: string): Part {
  const is3d = IS_SALON_IN_3D_READY && (hasWebGL ??= askForWebGL());
  if (!is3d) return part('stage')`<div class="universe-stage"></div>`;
  return part(
    'stage',
  )`<div class="universe-stage" data-room3d="${screen}" data-studio-view="room" role="group" aria-label="Salon 3D interactif"><p class="studio-loading universe-loading" role="status">${icon('layers')}${waiting}</p></div>`;
}
