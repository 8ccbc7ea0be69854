/*
 * Shows one string in a report cell, either through `app-copied-text` or as a plain line,
 * depending on `canBeCopied`.
 */
import { booleanAttribute, Component, input } from '@angular/core';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { CopiedTextComponent } from './copied-text.component';

@Component({
  selector: 'app-string',
  imports: [CopiedTextComponent, CutTextDirective],
  template: `
    @if (canBeCopied()) {
      <app-copied-text [text]="text()" />
    } @else {
      <span class="line" appCutText>{{ text() }}</span>
    }
  `,
  styles: `
    @use 'lines';

    :host {
      @include lines.whole-cell;
    }
    .line {
      @include lines.text;
    }
  `,
})
export class StringComponent {
  readonly text = input.required<string>();
  /**
   * The transform makes the bare attribute `canBeCopied` in a parent's template count as true.
   */
  readonly canBeCopied = input(false, { transform: booleanAttribute });
}
