/**
 * What controls do. A feature registers it beside the code that it runs; the shell's listeners look it up here,
 * and bring what every control needs: a running action keeps others away, a double tap counts once, a failure is
 * told. Names come from the page's attributes, so they are looked up in maps and never on objects.
 */

/** What a control's `data-action` does. It is given the control that was used; a failure is a French sentence. */
export type Action = (control: HTMLElement) => unknown;

export interface Command {
  run: Action;
  /** What the page says while the action takes its time; nothing else can be pressed meanwhile. */
  waiting?: string;
}

const commands = new Map<string, Command>();

export function registerActions(entries: Record<string, Action | Command>): void {
  for (const [name, entry] of Object.entries(entries))
    commands.set(name, typeof entry === 'function' ? { run: entry } : entry);
}

export const actionNamed = (name: string): Action | undefined => commands.get(name)?.run;
export const waitingText = (name: string): string | undefined => commands.get(name)?.waiting;

/** What pressing a button or link does that carries a feature's own attribute, named as in `dataset`. */
export type Press = (value: string, control: HTMLElement) => unknown;

const presses = new Map<string, Press>();

export function registerControls(entries: Record<string, Press>): void {
  for (const [attribute, press] of Object.entries(entries)) presses.set(attribute, press);
}

export interface Request {
  /** Tells two requests apart, also when their controls have been drawn anew. */
  name: string;
  run(): unknown;
}

/** What a control asks for by a feature's own attribute; the first registered one that it carries counts. */
export function requestOf(control: HTMLElement): Request | undefined {
  for (const [attribute, press] of presses) {
    const value = control.dataset[attribute];
    if (value !== undefined) return { name: `${attribute} ${value}`, run: () => press(value, control) };
  }
  return undefined;
}

/**
 * What a form does when it is sent. A failure is shown in its own status line, else as a message of the page; a form
 * that tells of it in its own way answers false, and what was typed into it counts as unsent.
 */
export type Submission = (form: HTMLFormElement, values: FormData) => unknown;

const submissions = new Map<string, Submission>();

/** Forms are found by a selector: `'#profile-details-form'`. */
export function registerForms(entries: Record<string, Submission>): void {
  for (const [selector, submission] of Object.entries(entries)) submissions.set(selector, submission);
}

export const submissionOf = (form: HTMLFormElement): Submission | undefined =>
  [...submissions].find(([selector]) => form.matches(selector))?.[1];

export type Field = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement;
type Write = (name: string, field: Field) => unknown;

export interface FieldBinding {
  /** Once the value is chosen. */
  change?: Write;
  /** While the field is still being used. */
  input?: Write;
}

const bindings = new Map<string, FieldBinding>();

/** What a field writes, by the attribute that binds it, named as in `dataset`; it is given the attribute's value. */
export function registerFields(entries: Record<string, FieldBinding | Write>): void {
  for (const [attribute, entry] of Object.entries(entries))
    bindings.set(attribute, typeof entry === 'function' ? { change: entry } : entry);
}

/** Ends with what the field has set going; a failure is a French sentence. */
export async function writeField(field: Field, moment: keyof FieldBinding): Promise<void> {
  const writings: unknown[] = [];
  for (const [attribute, binding] of bindings) {
    const name = field.dataset[attribute];
    if (name !== undefined) writings.push(binding[moment]?.(name, field));
  }
  await Promise.all(writings);
}
