/** HTML whose values are already escaped. */
export class Markup {
  readonly text: string;

  constructor(text: string) {
    this.text = text;
  }
}

const entities: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};

const toHtml = (value: Markup | string | null): string => {
  if (value instanceof Markup) return value.text;
  return (value ?? '').replace(/[&<>"']/g, (character) => entities[character] ?? '');
};

/** A template tag that escapes its values, except other markup. Null becomes an empty text. */
export function markup(parts: TemplateStringsArray, ...values: (Markup | string | null)[]): Markup {
  return new Markup(String.raw({ raw: parts }, ...values.map(toHtml)));
}

export const join = (parts: Markup[]): Markup => new Markup(parts.map(({ text }) => text).join(''));
