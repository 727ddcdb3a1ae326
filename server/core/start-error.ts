/** What keeps the server from starting and is mended by whoever starts it: the message says how, a line for each. */
export class StartError extends Error {}
