/**
 * The core's own start. Importing this file fills `state` from the device's save, so it must be the first
 * import of the application: whatever is loaded after it finds the state complete.
 */
import { connectHost } from '../library/library-host';
import './aria';
import { on } from './events';
import { initialState, migrateServerState } from './initial-state';
import { askShell, listenToShell, native } from './native';
import { defaultServer } from './origins';
import { ownServer } from './own-server';
import { change } from './persist';
import { restoreSave } from './restore-save';
import { reconcileCatalogAccess } from './rights';
import { createRoomStream } from './room-stream';
import { rememberSave, SAVE_KEY } from './save';
import { serverUrl } from './server';
import { session } from './session';
import { state } from './state';
import { theme } from './theme';

/** The save as this page found it, before its own first write; empty when there is none. */
export let savedText = '';

function restore() {
  try {
    const text = localStorage.getItem(SAVE_KEY);
    savedText = text ?? '';
    return restoreSave(text);
  } catch {
    return { data: {}, recovered: true };
  }
}

Object.assign(state, initialState(restore()));
rememberSave(savedText);
document.body.dataset.native = String(native);
const { origin, hostname } = location;
const nativeServer = askShell('serverUrl') ?? '';
migrateServerState(state, defaultServer({ origin, hostname, nativeServer, own: ownServer() }));
listenToShell();
connectHost({ state, session, serverUrl, change });
// What a server publishes is asked for anew.
delete state.library.objectLibrary;

on('korvane-library-changed', () => {
  reconcileCatalogAccess();
  theme();
});
on('korvane-card-back-ready', theme);
on('korvane-object-settings', theme);
createRoomStream(session);
