import { uuid } from './uuid';

/** Tells this page, from its start to its end, from the others that its player has open here or elsewhere. */
export const pageId = uuid();
