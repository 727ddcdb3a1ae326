import type { TableState } from './state';

/** The motion that the table still has to show. */
export type TableBudget = Pick<
  TableState,
  | 'tablePreparing'
  | 'cardMotionPending'
  | 'presentationPending'
  | 'dealUntil'
  | 'motionUntil'
  | 'presentationUntil'
>;

/** When all that is planned on the table will have been shown. */
export const tableIdleAt = ({ dealUntil = 0, motionUntil = 0, presentationUntil = 0 }: TableBudget): number =>
  Math.max(dealUntil, motionUntil, presentationUntil);

/** While cards fly or an announcement runs nobody moves, and a new turn does not start to count. */
export const isTableBusy = (table: TableBudget, time = Date.now()): boolean =>
  Boolean(table.tablePreparing || table.cardMotionPending || table.presentationPending) ||
  time < tableIdleAt(table);
