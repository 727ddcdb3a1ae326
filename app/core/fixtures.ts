import { type LiveState, liveState, type SavedState, state } from './state';

/** What is special about the state in a test: whole saved fields, and single fields of the live parts. */
export type Situation = Partial<SavedState> & { [Part in keyof LiveState]?: Partial<LiveState[Part]> };

export function bringAbout(situation: Situation): void {
  const parts = liveState();
  for (const [name, value] of Object.entries(situation)) {
    if (name in parts) Object.assign(state[name as keyof LiveState], value);
    else Object.assign(state, { [name]: value });
  }
}

/** The state as a test may find it: whatever has been chosen before. */
export const found = state as SavedState & LiveState;
