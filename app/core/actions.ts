/** What a control's `data-action` does. It is given the control that was used; a failure is a French sentence. */
export type Action = (control: HTMLElement) => unknown;

const actions = new Map<string, Action>();

/** Every feature registers its own commands beside the code that they run. */
export function registerActions(commands: Record<string, Action>): void {
  for (const [name, action] of Object.entries(commands)) actions.set(name, action);
}

/** Names come from the page's attributes, so they are looked up in a map and never on an object. */
export const actionNamed = (name: string): Action | undefined => actions.get(name);
