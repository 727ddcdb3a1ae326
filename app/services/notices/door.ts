/** Announcements disturb nobody and can wait: their client comes after the first render. */
let client: typeof import('./client') | undefined;

export function startAnnouncements(): void {
  import('./client').then(
    (loaded) => {
      client = loaded;
      client.startAnnouncements();
    },
    () => {},
  );
}

/** Called at every render: says whether an announcement may be shown now. */
export const syncAnnouncementSafety = (): void => client?.syncAnnouncementSafety();
