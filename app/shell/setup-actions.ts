/*
 * Registers the actions that restore the default rules and that open or make purchases.
 */
import { EXTRA_DECK } from '../../shared/catalog';
import { DEFAULT_RULES } from '../../shared/game';
import { registerActions } from '../core/actions';
import { hub } from '../core/hub';
import { persist } from '../core/persist';
import { state } from '../core/state';
import { toast } from '../core/toast';
import { buyDeckDialog, purchase } from './neighbours';

function resetRules(): void {
  // A copy, so that a later change to a single rule in the state does not reach the shared
  // `DEFAULT_RULES`.
  state.rules = { ...DEFAULT_RULES };
  persist();
  hub.render();
  toast('Les règles classiques sont rétablies.');
}

registerActions({
  'reset-rules': resetRules,
  'buy-deck': () => buyDeckDialog(),
  'purchase-deck': () => purchase(EXTRA_DECK),
  'purchase-item': (control) => purchase(control.dataset.product!),
});
