import { emit } from './events';

export interface RefreshOptions {
  document?: Document;
  /** Runs the given work after the current event has been handled by everybody. */
  defer?: (work: () => void) => void;
}

const UNTYPED = ['checkbox', 'radio', 'button', 'submit', 'file', 'range', 'color'];

function isEditing({ activeElement }: Document): boolean {
  // The open menu of a select lies outside of the form that the select belongs to.
  if (activeElement?.matches('[role=option]')) return true;
  if (!activeElement?.closest('form')) return false;
  return (
    activeElement.matches('textarea, select') ||
    (activeElement.matches('input') && !UNTYPED.includes((activeElement as HTMLInputElement).type))
  );
}

/**
 * Data that arrives in the background must not erase what the player is typing. The returned `refresh` draws
 * the page again where `allowed` says that it would be seen; while somebody types it waits for the next click
 * or key, and answers false.
 */
export function createScopedRefresh(
  allowed: () => boolean,
  { document = globalThis.document, defer = (work) => void setTimeout(work) }: RefreshOptions = {},
): () => boolean {
  let pending = false;
  let scheduled = false;

  function refresh(): boolean {
    pending = allowed() && isEditing(document);
    if (pending || !allowed()) return false;
    emit('korvane-refresh');
    return true;
  }

  function resume(): void {
    if (!pending || scheduled) return;
    scheduled = true;
    defer(() => {
      scheduled = false;
      if (pending) refresh();
    });
  }

  document.addEventListener('click', resume);
  document.addEventListener('keyup', resume);
  return refresh;
}
