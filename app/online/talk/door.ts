/** What other rooms call of the conversation. Live voice is not built yet, so its part is quiet. */
export const stopCommunications = (): void => {};
export const resumeCommunications = (): void => {};
export { closeSocial, isSocialOpen, openSocial, syncSocial } from './conversation';
