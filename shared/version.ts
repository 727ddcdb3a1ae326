/** The version of the interface, sent with every request and shown in the credits. */
export const INTERFACE_VERSION = '2.12.3';

/** The version that the page itself names in its head; it only changes with the page's fixed roots. */
export const PAGE_VERSION = '2.12.0';
