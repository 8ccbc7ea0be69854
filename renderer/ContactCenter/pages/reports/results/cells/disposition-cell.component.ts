/*
 * Turns a disposition id into a name through the dispositions store and picks one of three
 * displays. A name is shown as soon as there is one, even during a load. The skeleton needs both
 * an id and a pending load, so a row without an id goes straight to the empty mark.
 */
import { Component, inject, input } from '@angular/core';
import { dispositionName } from '@data/dispositions/disposition.model';
import { DispositionsQuery } from '@data/dispositions/dispositions.query';
import { EmptyMarkComponent } from './empty-mark.component';
import { StringComponent } from './string.component';

/** Shows the name of a call's outcome. */
@Component({
  selector: 'app-disposition-cell',
  imports: [EmptyMarkComponent, StringComponent],
  template: `
    @if (name(); as name) {
      <app-string [text]="name" />
    } @else if (dispositionId() && isLoading()) {
      <span class="skeleton-animation__light"></span>
    } @else {
      <app-empty-mark />
    }
  `,
  styleUrl: './skeleton-cell.scss',
})
export class DispositionCellComponent {
  readonly dispositionId = input.required<string | null | undefined>();

  private readonly dispositionsQuery = inject(DispositionsQuery);
  protected readonly name = this.dispositionsQuery.selectSignal((dispositions) => {
    const id = this.dispositionId();
    // The store lookup needs a string key, so a null or undefined id is replaced there, while
    // `dispositionName` still gets the raw id.
    return dispositionName(id, dispositions.getEntity(id ?? ''));
  });
  /** False after a failed load. Otherwise, the loading placeholder would stay forever. */
  protected readonly isLoading = this.dispositionsQuery.selectSignal(
    (dispositions) => !dispositions.getHasCache() && !dispositions.getValue().error,
  );
}
