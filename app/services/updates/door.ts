/** What the shell calls of the updates. Not built yet, so it is quiet. */
export const startUpdates = (): void => {};
