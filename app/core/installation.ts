import { INTERFACE_VERSION } from '../../shared/version';
import { askShell, native } from './native';
import { uuid } from './uuid';

const INSTALLATION_KEY = 'korvane-installation.v1';

/** Tells this installation from others of the same player; nothing when the device refuses to keep it. */
export function applicationInstallation(): string | undefined {
  const known = askShell('applicationInstallation');
  if (known) return known;
  try {
    const stored = localStorage.getItem(INSTALLATION_KEY);
    if (stored && /^[0-9a-f-]{36}$/i.test(stored)) return stored;
    const fresh = uuid();
    localStorage.setItem(INSTALLATION_KEY, fresh);
    return fresh;
  } catch {
    return undefined;
  }
}

export const pageVersion = () =>
  document.querySelector<HTMLMetaElement>('meta[name="korvane-version"]')?.content || INTERFACE_VERSION;

export const applicationHeaders = (): Record<string, string> => ({
  'X-KV-Installation': applicationInstallation() ?? '',
  'X-KV-Platform': native ? 'android' : 'web',
  'X-KV-Version': window.korvaneVersion || pageVersion(),
});
