import './commands';

// All screens together, for the page that shows them.

export { collectionScreen } from './club/collection';
export { clubHome as home } from './club/home';
export { salonScreen } from './club/picker';
export { clubShell as shell } from './club/shell';
export { legacyHome } from './first/home';
export { roomEntry } from './first/online';
export { profile } from './first/profile';
export { companion, legacyShell, routeNames } from './first/shell';
export { art, shop } from './first/shop';
export { salonStudio } from './furnishing/ambience';
export { roomEditorControls } from './stage/editor';
export { roomPreview } from './stage/preview';
