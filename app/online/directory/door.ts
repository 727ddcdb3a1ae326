/** Called at every render: brings what the route on show needs. Not built yet, so it is quiet. */
export const syncDiscoveryRoute = (): void => {};
