/** Markup that may enter the page. Only `html` and `raw` make it, so a plain text can never become one. */
export class Markup {
  constructor(private readonly text: string) {}
  toString(): string {
    return this.text;
  }
}

/** What may stand in a template: texts are escaped, markup and lists of it go in as they are. */
export type Content = Markup | string | number | boolean | null | undefined | readonly Content[];

const REFERENCES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};

export const escape = (value: unknown): string =>
  String(value ?? '').replace(/[&<>"']/g, (character) => REFERENCES[character]!);

function render(value: Content): string {
  if (value === null || value === undefined || value === false || value === true) return '';
  if (value instanceof Markup) return value.toString();
  if (Array.isArray(value)) return value.map(render).join('');
  return escape(value);
}

export function html(parts: TemplateStringsArray, ...values: Content[]): Markup {
  let text = parts[0]!;
  for (let index = 0; index < values.length; index++) text += render(values[index]) + parts[index + 1]!;
  return new Markup(text);
}

/** For constant markup of our own (icon paths, drawings); never for anything that came from outside. */
export const raw = (text: string): Markup => new Markup(text);

export const nothing = new Markup('');
