/** What the store of the Android application asks for each product, in its own words. */
export const prices = new Map<string, string>();
