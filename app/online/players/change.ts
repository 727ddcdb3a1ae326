import { registerControls } from '../../core/actions';
import { toast } from '../../core/toast';
import { resting } from '../../kit/resting';
import { access, current, type Owner, refreshNetwork } from './network';
import { paintResults } from './search';
import { paintSheet } from './sheet';

type Run = (control: HTMLElement) => unknown;

const actions = new Map<string, Run>();

/** What the controls about other players and the player's own devices do, by their `data-player-action`. */
export function addPlayerActions(entries: Record<string, Run>): void {
  for (const [name, run] of Object.entries(entries)) actions.set(name, run);
}

registerControls({ playerAction: (name, control) => actions.get(name)?.(control) });

/** Sends something to the server; answers with what to tell the player, once the news of it has been read. */
export type Change = (data: DOMStringMap, owner: Owner) => Promise<string | undefined>;

/**
 * A control that changes something on the server. What was read before is old then; and whoever uses the device by
 * the time of the answer hears of it only if it is still the same player.
 */
export const changing =
  (change: Change, afterFailure?: () => unknown): Run =>
  (control) =>
    resting(control, async () => {
      const before = current();
      let asking: Owner | undefined;
      try {
        asking = await access();
        if (before.auth && asking.cache !== before) return;
        asking.cache.revision++;
        asking.cache.errors.action = '';
        const told = await change(control.dataset, asking);
        if (told && asking.isHere()) toast(told);
      } catch (error) {
        if (asking && !asking.isHere()) return;
        current().errors.action = (error as Error).message;
        void afterFailure?.();
        throw error;
      } finally {
        paintSheet();
        paintResults();
        refreshNetwork();
      }
    });
