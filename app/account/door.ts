/** What the shell calls of the account. What is not built yet is quiet. */
export const refreshAccountDetails = (): Promise<unknown> => Promise.resolve();
export const startServerMigrationNotice = (): void => {};
export const syncServerMigrationNotice = (): void => {};
export { closeProfileSubview } from './profile/links';
export { publishGuestProfile } from './profile/publish';
