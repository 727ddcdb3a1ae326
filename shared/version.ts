/** The one number of the interface: the page, its files and every request name it. */
export const INTERFACE_VERSION = '2.12.3';
