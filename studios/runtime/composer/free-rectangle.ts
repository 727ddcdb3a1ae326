import { clamp, isFiniteNumber } from '../../../shared/values';
import type { FreeRectangle } from '../offers';

const LEAST = 16;

/** The part of the frame that the salon screen leaves free; nothing when it has not named a usable one. */
export function libraryViewport(
  frame: Pick<Window, 'innerWidth' | 'innerHeight'> & { kvLibraryViewport?: unknown } = window,
): FreeRectangle | undefined {
  const named = (frame.kvLibraryViewport ?? {}) as Record<'x' | 'y' | 'width' | 'height', unknown>;
  const { x, y, width, height } = named;
  if (![x, y, width, height].every(isFiniteNumber)) return undefined;
  if ((width as number) < LEAST || (height as number) < LEAST) return undefined;
  const fullWidth = frame.innerWidth || 800;
  const fullHeight = frame.innerHeight || 600;
  const left = clamp(x as number, 0, fullWidth - 1);
  const top = clamp(y as number, 0, fullHeight - 1);
  return {
    x: left,
    y: top,
    width: clamp(width as number, 1, fullWidth - left),
    height: clamp(height as number, 1, fullHeight - top),
    fullWidth,
    fullHeight,
  };
}
