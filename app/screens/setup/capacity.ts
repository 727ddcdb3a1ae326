import { fill } from '../../kit/fill';
import { canDeal, dealSummary, navigationCapacity } from './bank-capacity';

/** Refreshes the bank of the new-game screen in place, so that the field in use is not drawn anew. */
export function updateCapacity(): void {
  const panel = document.getElementById('bank-capacity');
  if (panel) fill(panel, navigationCapacity());
  const summary = document.getElementById('deal-summary');
  if (summary) summary.textContent = dealSummary();
  const launch = document.getElementById('launch-game') as HTMLButtonElement | null;
  if (launch) launch.disabled = !canDeal();
}
