/** Keeps a row of numbers, to say whether the next one is any different. */
export function createMemory() {
  const last: number[] = [];
  let at = 0;
  let isNew = false;
  return {
    note(value: number): void {
      if (last[at] !== value) isNew = true;
      last[at++] = value;
    },
    /** Ends a row. */
    hasChanged(): boolean {
      const changed = isNew || last.length !== at;
      last.length = at;
      at = 0;
      isNew = false;
      return changed;
    },
  };
}
