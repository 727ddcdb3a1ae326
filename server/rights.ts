import type { Rights } from '../shared/protocol/session';

/** What a player may use. Nothing can be bought on this server, so everybody has as many packs as a table takes. */
export const rightsOf = (_playerId: string): Rights => ({ entitlements: [], deckCount: 8 });
