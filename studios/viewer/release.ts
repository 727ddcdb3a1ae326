import { releaseFaces } from './classic-faces';
import { clearScene, releaseEngine } from './engine';
import { removeSwitcher } from './room-views';
import { closeSound } from './sounds';
import { viewer } from './state';

/** Gives back what is shown, whichever way it is shown. */
export function releaseObject(): void {
  viewer.roomContext?.dispose();
  viewer.roomContext = undefined;
  viewer.focus = undefined;
  viewer.engine?.navigation.setBounds(null);
  viewer.object?.dispose();
  viewer.object = undefined;
  clearScene();
  viewer.shownId = undefined;
  viewer.nested?.dispose();
  viewer.nested = undefined;
}

export function releaseAll(): void {
  releaseObject();
  releaseEngine();
  releaseFaces();
}

/** Nothing is left afterwards; a later configuration starts anew. */
export function disposeViewer(): void {
  viewer.isDisposed = true;
  viewer.ticket++;
  releaseAll();
  closeSound();
  removeSwitcher();
}
