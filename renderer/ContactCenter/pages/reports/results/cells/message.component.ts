/*
 * Adapts a message to the long-text cell and reports each opening of the full text as a
 * "ViewMessage" action. A null message and a message without text look the same here, because both
 * pass an empty value on. Unlike notes, the menu closes on a click inside it.
 */
import { booleanAttribute, Component, inject, input } from '@angular/core';
import type { MessageValue } from '@data/reports/log-cells.model';
import { LongTextComponent } from './long-text.component';
import { ReportActions } from './report-actions.service';

/** Shows the text of a message, or a dash if the message contains only files. */
@Component({
  selector: 'app-message',
  imports: [LongTextComponent],
  template: `
    <app-long-text
      closesOnClick
      [text]="message()?.text"
      [wide]="wide()"
      [search]="search()"
      (opened)="actions.send('ViewMessage')"
    />
  `,
  styles: `
    @use 'lines';

    :host {
      @include lines.whole-cell;
    }
  `,
})
export class MessageComponent {
  readonly message = input.required<MessageValue | null>();
  readonly wide = input(false, { transform: booleanAttribute });
  readonly search = input('');

  protected readonly actions = inject(ReportActions);
}
