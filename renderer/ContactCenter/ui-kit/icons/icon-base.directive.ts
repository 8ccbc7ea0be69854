import { computed, Directive, input, type Signal } from '@angular/core';
import type { IconDrawing, IconType } from './icon.model';

/** The template for all icons. Their colour and size are set in CSS. */
export const iconTemplate = `
  @if (drawing(); as drawing) {
    <svg
      aria-hidden="true"
      [attr.width]="drawing.width"
      [attr.height]="drawing.height"
      [attr.viewBox]="'0 0 ' + drawing.width + ' ' + drawing.height"
    >
      <path fill-rule="evenodd" [attr.d]="drawing.path" [attr.fill]="drawing.color" />
    </svg>
  }
`;

@Directive({ host: { class: 'app-icon' } })
export abstract class IconBaseDirective {
  readonly type = input<IconType>('linear');

  /** Undefined if the icon has no drawing for its type. The icon is then empty. */
  protected abstract readonly drawing: Signal<IconDrawing | undefined>;

  protected byType(
    drawings: Partial<Record<IconType, IconDrawing>>,
  ): Signal<IconDrawing | undefined> {
    return computed(() => drawings[this.type()]);
  }
}
