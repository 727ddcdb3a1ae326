import { isText } from '../../shared/values';

/** Catalogue backs and tiers are pictures; only the library's card models are drawn. */
export const isObjectBack = (id: unknown): id is string => isText(id) && /^atelier-cards-\d\d$/.test(id);
