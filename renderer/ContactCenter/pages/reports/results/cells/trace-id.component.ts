import { Component, inject, input } from '@angular/core';
import { CopiedTextComponent } from './copied-text.component';
import { ReportActions } from './report-actions.service';

/** Shows the id that the support team uses to find a call or message. */
@Component({
  selector: 'app-trace-id',
  imports: [CopiedTextComponent],
  template: `
    <app-copied-text
      [text]="traceId()"
      [search]="search()"
      (copied)="actions.send('CopyTraceID')"
    />
  `,
  styles: `
    @use 'lines';

    :host {
      @include lines.whole-cell;
    }
  `,
})
export class TraceIdComponent {
  readonly traceId = input.required<string>();
  readonly search = input('');

  protected readonly actions = inject(ReportActions);
}
