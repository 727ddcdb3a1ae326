/** What the shell calls of the announcements. Not built yet, so it is quiet. */
export const startAnnouncements = (): void => {};
export const syncAnnouncementSafety = (): void => {};
