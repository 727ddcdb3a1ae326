import { isApplicationHidden } from './inert';
import { unchanged } from './stale';
import { state } from './state';

/** Tells later whether the player still sees the page of now. A window that comes late must not lie over another one. */
export const sameView = (): (() => boolean) => unchanged(() => [state.page.route, isApplicationHidden()]);
