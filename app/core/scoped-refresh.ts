import { emit } from './events';

export interface RefreshOptions {
  document?: Document;
  /** Runs the given work after the current event has been handled by everybody. */
  defer?: (work: () => void) => void;
}

const UNTYPED = ['checkbox', 'radio', 'button', 'submit', 'file', 'range', 'color'];

/** Whether this is a place for words or a choice, in which the player must not be interrupted. */
export const isTyping = (element: Element | null): boolean =>
  Boolean(element?.matches('textarea, select, [contenteditable]:not([contenteditable="false"])')) ||
  Boolean(element?.matches('input') && !UNTYPED.includes((element as HTMLInputElement).type));

function isEditing({ activeElement }: Document): boolean {
  // The open menu of a select lies outside of the form that the select belongs to.
  if (activeElement?.matches('[role=option]')) return true;
  return Boolean(activeElement?.closest('form')) && isTyping(activeElement);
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
