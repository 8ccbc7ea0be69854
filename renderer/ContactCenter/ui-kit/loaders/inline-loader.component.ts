/*
 * Renders three empty `<i>` elements that one shared stylesheet turns into a loading indicator;
 * the two components differ only in their selector and in the fixed host class `medium`.
 */
import { Component, input } from '@angular/core';

/** "accent" is larger. It ignores `--inline-loader-color`, which sets the colour of "default". */
export type InlineLoaderVariant = 'default' | 'accent';

@Component({
  selector: 'app-inline-loader-s',
  template: `<i></i><i></i><i></i>`,
  styleUrl: './inline-loader.component.scss',
  host: { '[class.accent]': `variant() === 'accent'` },
})
export class InlineLoaderSComponent {
  readonly variant = input<InlineLoaderVariant>('default');
}

/**
 * The fixed class `medium` stays on the host when `accent` is toggled, so both can apply together.
 */
@Component({
  selector: 'app-inline-loader-m',
  template: `<i></i><i></i><i></i>`,
  styleUrl: './inline-loader.component.scss',
  host: { class: 'medium', '[class.accent]': `variant() === 'accent'` },
})
export class InlineLoaderMediumComponent {
  readonly variant = input<InlineLoaderVariant>('default');
}
