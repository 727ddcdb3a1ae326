import { type DecorLayout, normalizeDecorLayout } from '../../../shared/decor-placement';
import type { PlacedObject } from '../../../shared/protocol/studio';
import { emit, on } from '../../core/events';
import { currentSession } from '../../core/server';
import { state } from '../../core/state';
import { draft, showSalon, universeUI, working } from './draft';

// Moving the objects of the salon. The 3D view moves them; what it reports is kept here and in the draft.

const MOST_STEPS = 40;

export const arranging = {
  /** What can be moved, as the 3D view has reported it last. */
  objects: [] as PlacedObject[],
  undo: [] as DecorLayout[],
  redo: [] as DecorLayout[],
  /** The arrangement that both sides know. */
  last: undefined as DecorLayout | undefined,
};

/** For whom objects are being moved: what another player or server began has no effect any more. */
const currentScope = () => `${state.server}|${currentSession()?.id ?? 'local'}`;

const startAnew = (editing: boolean): void => {
  state.studio.roomLayoutUI = { editing, selected: '', scope: currentScope() };
  Object.assign(arranging, { objects: [], undo: [], redo: [], last: undefined });
};

export const isArranging = (): boolean => {
  const { route } = state.page;
  const { roomLayoutUI } = state.studio;
  return route === 'salon' && Boolean(roomLayoutUI?.editing) && roomLayoutUI!.scope === currentScope();
};

export function setPlacementMode(editing: boolean): void {
  startAnew(editing);
  arranging.last = normalizeDecorLayout(working().decorLayout, working());
  if (editing) {
    draft();
    showSalon();
  }
  Object.assign(universeUI(), { panel: editing ? 'layout' : 'choose', open: true });
  emit('korvane-refresh');
}

const sameLayout = (one: DecorLayout | undefined, other: DecorLayout) =>
  JSON.stringify(one) === JSON.stringify(other);

/** The 3D view has moved something. */
export function takeLayout(reported: DecorLayout): void {
  const salon = draft();
  const next = normalizeDecorLayout(reported, salon);
  const { last, undo } = arranging;
  if (!sameLayout(last, next)) {
    if (last) undo.push(last);
    if (undo.length > MOST_STEPS) undo.shift();
    arranging.redo = [];
    arranging.last = structuredClone(next);
  }
  salon.decorLayout = next;
}

/** Goes one step back or forth; the arrangement to show, unless there is none. */
export function stepBack(from: 'undo' | 'redo'): DecorLayout | undefined {
  const layout = arranging[from].pop();
  if (!layout) return undefined;
  if (arranging.last) arranging[from === 'undo' ? 'redo' : 'undo'].push(arranging.last);
  arranging.last = layout;
  draft().decorLayout = structuredClone(layout);
  return layout;
}

function stopForAnother(): void {
  startAnew(false);
  const { universeUI: ui } = state.studio;
  if (ui?.panel === 'layout') ui.panel = 'choose';
}
for (const change of ['korvane-account-changed', 'korvane-session-ended', 'korvane-account-expired'] as const)
  on(change, stopForAnother);
