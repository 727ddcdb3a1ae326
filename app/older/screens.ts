import './commands';

export { clubHome as home } from './club/home';
export { clubShell as shell } from './club/shell';
export { legacyHome } from './first/home';
export { roomEntry } from './first/online';
export { profile } from './first/profile';
export { companion, legacyShell, routeNames } from './first/shell';
export { art, shop } from './first/shop';
