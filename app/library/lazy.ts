import { downloaded } from '../core/downloaded';

type Library = typeof import('./library');

let library: Library | undefined;
let arrive: (library: Library) => void;

/**
 * The library, once the descriptions of its objects are here. They are the largest part of the application, and
 * no first screen shows them: until then nothing is known of the prepared objects but that they exist.
 */
export const libraryIfLoaded = (): Library | undefined => library;

/** Resolves when somebody has needed the library. */
export const libraryArrival = new Promise<Library>((resolve) => {
  arrive = resolve;
});

const download = () => import('./library');
export const loadLibrary = (): Promise<Library> => downloaded(download());

export const provideLibrary = (loaded: Library): void => {
  library = loaded;
  arrive(loaded);
};
