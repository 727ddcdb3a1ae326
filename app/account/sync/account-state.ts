import type { OfficialResults, SyncSnapshot } from '../../../shared/protocol/account';
import { accountSession, activeAccount } from '../../core/account-session';
import { change } from '../../core/persist';
import { applyInventoryState } from '../../core/rights';
import { createScopedRefresh } from '../../core/scoped-refresh';
import { unchanged } from '../../core/stale';
import { type CloudRecord, state } from '../../core/state';
import { same } from './values';

/** Rises whenever somebody signs in or out; what was begun for the one before is then dropped. */
let generation = 0;
export const beginGeneration = (): void => void generation++;
export const currentGeneration = (): number => generation;

/** Tells one account of one server from all others; nothing without an account. */
export function binding(): string | undefined {
  const account = accountSession();
  return account && `${state.server}:${account.id}`;
}

export const sameAccount = (): (() => boolean) => unchanged(() => [generation, binding()]);

/** The account's record on this device; one that was left by another account doesn't count. */
export const ownCloud = (): CloudRecord | undefined =>
  state.cloud && state.cloud.owner === binding() ? state.cloud : undefined;

/** Changes that record; nothing when somebody else plays here by now. */
export const changeCloud = (alter: (cloud: CloudRecord) => unknown): boolean =>
  change(({ cloud }) => cloud?.owner === binding() && alter(cloud!));

/** Draws the page anew, once the player has finished typing. */
export const refresh = createScopedRefresh(() => true);

let reads = 0;
let lastRead = 0;
/** Numbers the requests: their replies may arrive in another order. */
export const nextRead = (): number => ++reads;

let results: { owner: string; value: OfficialResults } | undefined;

/** The results of the account's online games, once the server has told them. */
export const accountResults = (): OfficialResults | undefined =>
  activeAccount() && results?.owner === binding() ? results?.value : undefined;

/** Takes what a reply says about the account as a whole, on whatever device. */
export function receiveAccountState(reply: SyncSnapshot, read: number): void {
  const known = () => [state.entitlements, state.ownedDecks, state.inventoryAccess, accountResults()];
  const before = structuredClone(known());
  applyInventoryState(reply);
  if (read >= lastRead) {
    lastRead = read;
    const { entitlements, deckCount, officialResults } = reply;
    const ownedDecks = Number.isSafeInteger(deckCount) && deckCount! >= 1 ? deckCount! : state.ownedDecks;
    // Whoever holds the list can tell by its identity that it has changed.
    const isNew = Array.isArray(entitlements) && !same(entitlements, state.entitlements);
    if (isNew || ownedDecks !== state.ownedDecks)
      change((shared) => Object.assign(shared, { ownedDecks }, isNew && { entitlements }));
    if (officialResults) results = { owner: binding()!, value: officialResults };
  }
  if (!same(before, known())) refresh();
}
