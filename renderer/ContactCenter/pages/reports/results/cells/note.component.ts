/*
 * Adapts a note to the long-text cell and reports each opening of the full text as a "ViewNote"
 * action. `closesOnClick` isn't set, so it keeps its default of false and a click inside the
 * opened note doesn't close it.
 */
import { booleanAttribute, Component, inject, input } from '@angular/core';
import type { NoteValue } from '@data/reports/log-cells.model';
import { LongTextComponent } from './long-text.component';
import { ReportActions } from './report-actions.service';

@Component({
  selector: 'app-note',
  imports: [LongTextComponent],
  template: `
    <app-long-text
      [text]="note()?.text"
      [wide]="wide()"
      [search]="search()"
      (opened)="actions.send('ViewNote')"
    />
  `,
  styles: `
    @use 'lines';

    :host {
      @include lines.whole-cell;
    }
  `,
})
export class NoteComponent {
  readonly note = input.required<NoteValue | null>();
  readonly wide = input(false, { transform: booleanAttribute });
  readonly search = input('');

  protected readonly actions = inject(ReportActions);
}
