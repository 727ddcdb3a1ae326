import { icon } from '../../kit';
import { type Part, part } from '../../kit/parts';
import { drawnBy } from '../device';
import './stage.css';

/** Where the 3D view finds its place, on devices that can draw one; the salon's pictures lie beneath. */
export function salonStage(screen: 'universe' | 'visit', waiting: string): Part {
  if (drawnBy() === 'none') return part('stage')`<div class="universe-stage"></div>`;
  return part(
    'stage',
  )`<div class="universe-stage" data-room3d="${screen}" data-studio-view="room" role="group" aria-label="Salon 3D interactif"><p class="studio-loading universe-loading" role="status">${icon('layers')}${waiting}</p></div>`;
}
