import type { Markup } from '../../shared/markup';

export interface RouteSnapshot {
  route: string;
  mode: string;
  accountMode: string;
  legalTab: string;
}

export interface NavigateOptions {
  /** Restored into the state together with the route. */
  snapshot?: Partial<RouteSnapshot>;
  /** Reach this entry of the route history by a browser move instead of a new entry. */
  historyTarget?: number;
  fromPop?: boolean;
  popIndex?: number;
  replace?: boolean;
}

/**
 * The shell's operations that every room calls. The shell fills them in at start-up; everybody else imports
 * only this file, so that no screen depends on the shell.
 */
export interface Hub {
  render(): void;
  navigate(route: string, options?: NavigateOptions): boolean | undefined;
  /** `closing` names the button that closes it. */
  modal(title: Markup | string, body: Markup, kind?: string, closing?: string): void;
  closeModal(): void;
  /** Something can only go on in the new version of the page. */
  offerReopening(): void;
  /** Runs one long action under the busy state; does nothing while another one runs. */
  pending<T>(message: string, task: () => Promise<T> | T): Promise<T | undefined>;
  synchronizeRoomView(): void;
  clipboard(text: string): Promise<void>;
  closeBackOverlay(): boolean;
  /** Goes back as the phone's button does; false when there is nothing left to go back from. */
  back(): boolean;
  /** Notes the route on show in the browser's history. */
  recordRoute(replace?: boolean): void;
  /** Runs at once, or after the running action. Only the last task is kept. */
  whenFree(task: () => void): void;
  /** The kind of the open dialog; empty when none is open. */
  dialogKind(): string;
  /** Shows how much of one kind is unread. */
  setNotificationCount(kind: string, unread: number): void;
}

const missing = (name: string) => () => {
  throw new Error(`The shell has not started: ${name}`);
};

export const hub = new Proxy({} as Hub, {
  get: (operations, name: string) => Reflect.get(operations, name) ?? missing(name),
});

/** Called by the shell, once for each group of operations. */
export const installHub = (operations: Partial<Hub>) => Object.assign(hub, operations);
