import { type PageState, state } from './state';

type Writable<Part> = { -readonly [Field in keyof Part]: Part[Field] };
const page = (): Writable<PageState> => state.page;

/** The screen on show. What belongs to going there (history, saving, drawing) is the caller's; see `hub.navigate`. */
export function setRoute(route: string): void {
  page().route = route;
}

/** Whether the game on show is the local one or that of a room. */
export function setMode(mode: PageState['mode']): void {
  page().mode = mode;
}
