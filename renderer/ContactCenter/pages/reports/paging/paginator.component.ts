/*
 * Lays out the page counter, the legend and the page size selector, all driven by inputs. It
 * changes nothing itself: new page numbers and sizes go to the parent, which has to pass the
 * updated values back. For an empty report the counter shows page 1, whatever pageNumber says.
 */
import { booleanAttribute, Component, computed, input, output } from '@angular/core';
import { CounterComponent } from '@ui-kit/counter/counter.component';
import { formatThousands } from '@ui-kit/text/format-thousands.model';
import { PageSizeSelectorComponent } from './page-size-selector.component';

/** Shows the page number, the total number of entries and the page size. */
@Component({
  selector: 'app-paginator',
  imports: [CounterComponent, PageSizeSelectorComponent],
  template: `
    <app-counter
      [count]="total() === 0 ? 1 : pageNumber()"
      [minCount]="1"
      [maxCount]="lastPageNumber()"
      [disabled]="disabled()"
      (countChange)="pageNumberChange.emit($event)"
    />
    <span class="legend">{{ legend() }}</span>
    @if (presetSizes().length) {
      <app-page-size-selector
        [size]="size()"
        [presetValues]="presetSizes()"
        [disabled]="disabled()"
        (sizeChange)="sizeChange.emit($event)"
      />
    }
  `,
  styleUrl: './paginator.component.scss',
})
export class PaginatorComponent {
  readonly size = input.required<number>();
  /**
   * The size selector is left out when this list is empty, as it is by default.
   */
  readonly presetSizes = input<readonly number[]>([]);
  readonly pageNumber = input.required<number>();
  /** The total number of entries, or null while it is unknown. */
  readonly total = input<number | null>(null);
  readonly lastPageNumber = input<number | null>(null);
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly pageNumberChange = output<number>();
  readonly sizeChange = output<number>();

  protected readonly legend = computed(() => {
    const [total, pages] = [this.total(), this.lastPageNumber()];
    // This check must come before the next one: null is falsy too, so an unknown total would
    // otherwise be shown as "0 entries".
    if (total === null) return '';
    if (!total || !pages) return '0 entries';
    // A total of 250 with 5 pages gives "250 entries on 5 pages". The no-break spaces keep the
    // last three words on one line.
    return `${formatThousands(total)} entries on\u00A0${formatThousands(pages)}\u00A0pages`;
  });
}
