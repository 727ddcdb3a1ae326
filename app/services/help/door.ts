/** Called at every render: brings what the service pages on show need. Not built yet, so it is quiet. */
export const syncServiceRoute = (): void => {};
