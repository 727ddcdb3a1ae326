import { normalizeSalon } from '../../shared/salon';
import { provideLibrary } from './lazy';
import * as backs from './object-back-cache';
import * as client from './object-library-client';

// The door of the library client for whoever loads it with a screen; everybody else asks for it by `loadLibrary`.
export * from './object-back-cache';
export * from './object-library-client';
export { normalizeSalon };

provideLibrary({ ...client, ...backs, normalizeSalon });
