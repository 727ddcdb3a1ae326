import { html, type Markup } from '../../shared/markup';
import { clockOffset } from '../core/table-clock';

/** The seconds until a time of the server that has sent the record. They go on by themselves. */
export function countdown(until: number, record: { serverTime?: number }): Markup {
  const deadline = until + clockOffset(record);
  return html`<span data-deadline="${deadline}">${Math.max(0, Math.ceil((deadline - Date.now()) / 1000))}</span>`;
}
