/*
 * Builds the HTML of the login pages from a description of their title, fields and buttons.
 * drawLoginPage picks the texts of the culture, then has drawForm, drawField and drawCultures fill
 * in the parts. The parts stay Markup until the end, because the markup tag would escape a plain
 * string a second time. Optional parts are passed as null, which the tag turns into nothing.
 */
import { join, type Markup, markup } from './markup.ts';
import { type Culture, cultures, type Texts } from './texts.ts';

export type Field = {
  /**
   * Serves as the input's name and id, and as the base of the note's id, so it must be unique
   * within a page. The name "code" also gives a numeric keypad and a limit of 6 characters.
   */
  name: string;
  label: string;
  type: 'email' | 'password' | 'text';
  value?: string;
  hint?: string;
  /** The error message below the field, if the input is invalid. */
  error?: string | null;
  autocomplete: string;
};

export type LoginPage = {
  title: string;
  hint: string;
  /** The error message for the whole form, for example after a wrong password. */
  error?: string | null;
  fields?: Field[];
  /** The button that submits the form. */
  submit?: { label: string; action: string };
  /** A button that opens the next page, for pages without a form. */
  next?: { label: string; href: string };
  link?: { label: string; href: string };
};

const errorIcon = markup`<svg viewBox="0 0 16 16" aria-hidden="true"><circle cx="8" cy="8" r="7" /><path d="M8 4.2v4.4M8 11.2v.2" /></svg>`;

/**
 * The show and hide labels travel in data attributes, because the page's script swaps them without
 * knowing the language.
 */
function drawField(field: Field, texts: Texts, hasFocus: boolean): Markup {
  const { name, label, type, error = null, hint } = field;
  // An error takes the place of the hint, so a field shows one note at most. The input's
  // aria-describedby refers to that same note.
  const note = error ?? hint ?? null;
  const toggle = markup`<button type="button" class="toggle" data-show="${texts.show}" data-hide="${texts.hide}">${texts.show}</button>`;
  return markup`
    <div class="field ${error ? 'invalid' : null}">
      <label for="${name}">${label}</label>
      <div class="box">
        <input id="${name}" name="${name}" type="${type}" value="${field.value ?? ''}"
          autocomplete="${field.autocomplete}" spellcheck="false"
          ${name === 'code' ? markup`inputmode="numeric" maxlength="6"` : null}
          ${note ? markup`aria-describedby="${name}-note"` : null}
          ${error ? markup`aria-invalid="true"` : null} ${hasFocus ? markup`autofocus` : null} />
        ${type === 'password' ? toggle : null}
      </div>
      ${note ? markup`<p id="${name}-note" class="note">${note}</p>` : null}
    </div>`;
}

/**
 * A next button wins over a form: if both are given, submit and the fields are not drawn. With
 * neither, the result is empty markup, as on a page that only informs.
 */
function drawForm({ submit, next, fields = [] }: LoginPage, texts: Texts): Markup {
  if (next) return markup`<a class="button" href="${next.href}">${next.label}</a>`;
  if (!submit) return markup``;
  // Focuses the first invalid field or, if all fields are valid, the first empty one.
  const fieldToFocus = fields.find(({ error }) => error) ?? fields.find(({ value }) => !value);
  return markup`
    <form method="post" action="${submit.action}" novalidate>
      ${join(fields.map((field) => drawField(field, texts, field === fieldToFocus)))}
      <button class="button">${submit.label}</button>
    </form>`;
}

/**
 * The current culture is plain text and the others are links that carry the path, so that the user
 * can return to the same page. URLSearchParams encodes it: /Panel/Login becomes
 * returnUrl=%2FPanel%2FLogin.
 */
function drawCultures(current: Culture, path: string): Markup {
  const links = Object.entries(cultures).map(([culture, { name }]) =>
    culture === current
      ? markup`<span aria-current="true">${name}</span>`
      : markup`<a href="/Panel/Login/Culture?${new URLSearchParams({ culture, returnUrl: path }).toString()}" lang="${culture}">${name}</a>`,
  );
  return join(links);
}

// Loads the fonts early, so that the text doesn't appear later than the rest of the page.
const fonts = join(
  ['inter', 'kanit'].map(
    (font) =>
      markup`<link rel="preload" href="/Panel/Content/${font}.woff2" as="font" type="font/woff2" crossorigin />`,
  ),
);

export function drawLoginPage(page: LoginPage, culture: Culture, path: string): string {
  const { texts } = cultures[culture];
  const { title, hint, error = null, link } = page;
  return markup`<!doctype html>
<html lang="${culture}">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1" />
    <title>${title} · Brevane</title>
 ${fonts}
    <link rel="stylesheet" href="/Panel/Content/login.css" />
    <link rel="icon" href="/Panel/Content/brand.svg" />
    <script defer src="/Panel/Content/login.js"></script>
  </head>
  <body>
    <main>
      <p class="brand"><img src="/Panel/Content/brand.svg" alt="" />Brevane</p>
      <h1>${title}</h1>
      <p class="hint">${hint}</p>
      ${error ? markup`<p class="alert" role="alert">${errorIcon}<span>${error}</span></p>` : null}
      ${drawForm(page, texts)}
      ${link ? markup`<a class="link" href="${link.href}">${link.label}</a>` : null}
    </main>
    <footer>${drawCultures(culture, path)}</footer>
  </body>
</html>`.text;
}
