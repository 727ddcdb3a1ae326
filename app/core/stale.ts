/**
 * Work that waits for an answer must not write it into a state that has moved on. `snapshot` reads what the
 * work depends on (server, session record, room code …) before the wait; the returned test says whether all
 * of it is still the same.
 */
export function unchanged(snapshot: () => readonly unknown[]): () => boolean {
  const before = snapshot();
  return () => {
    const now = snapshot();
    return before.length === now.length && before.every((value, index) => Object.is(value, now[index]));
  };
}
