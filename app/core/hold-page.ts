const losses: (() => boolean)[] = [];

/**
 * A new version opens the page anew. Whoever keeps in the page alone what the player would miss then says here when it
 * is there, and the new version waits. Let it look at what is on the page or still alive, and not at a mark that somebody
 * has to take back: it must end with what the player does next, or no new version would ever come.
 */
export const holdPageWhile = (isMissed: () => boolean): void => void losses.push(isMissed);

export const isPageHeld = (): boolean => losses.some((isMissed) => isMissed());
