/** The page as the full-screen toggle finds it. */
export interface Display {
  document: Document;
  window: Window;
  /** The page runs inside the Android shell, which has no browser bars. */
  isNative: () => boolean;
}

/** `api`: the page can enter or leave full screen itself; the others can only be explained. */
export type DisplayMode = 'api' | 'standalone' | 'ios' | 'unsupported';

export interface FullScreenHelp {
  kind: DisplayMode;
  browser: 'chrome' | 'safari';
  reason: 'blocked' | 'unavailable';
}

export const isFullScreen = ({ document }: Display) => Boolean(document.fullscreenElement);

export const isOffered = ({ document, isNative }: Display) =>
  !isNative() && Boolean(document.documentElement);

/** Browsers of phones leave out the parts that they don't know. */
const isBlocked = ({ document }: Display) => document.fullscreenEnabled === false;

export const isSupported = (display: Display) =>
  isOffered(display) &&
  typeof display.document.documentElement.requestFullscreen === 'function' &&
  typeof display.document.exitFullscreen === 'function' &&
  !isBlocked(display);

function isInstalled({ window }: Display): boolean {
  if ((window.navigator as Navigator & { standalone?: boolean }).standalone) return true;
  try {
    return window.matchMedia('(display-mode: standalone), (display-mode: fullscreen)').matches;
  } catch {
    return false;
  }
}

/** An iPad calls itself a Mac, but no Mac has a touch screen. */
function isApplePhoneOrTablet({ window }: Display): boolean {
  const { userAgent, platform, maxTouchPoints } = window.navigator;
  return (
    /iPhone|iPad|iPod/i.test(`${userAgent} ${platform}`) || (platform === 'MacIntel' && maxTouchPoints > 1)
  );
}

export function displayMode(display: Display): DisplayMode {
  if (isFullScreen(display)) return 'api';
  if (isInstalled(display)) return 'standalone';
  if (isSupported(display)) return 'api';
  return isApplePhoneOrTablet(display) ? 'ios' : 'unsupported';
}

export const helpFor = (display: Display): FullScreenHelp => ({
  kind: displayMode(display),
  browser: /CriOS/i.test(display.window.navigator.userAgent) ? 'chrome' : 'safari',
  reason: isBlocked(display) ? 'blocked' : 'unavailable',
});
