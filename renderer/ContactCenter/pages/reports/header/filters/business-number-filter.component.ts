/*
 * Offers business numbers in a dropdown and passes the user's selection on as a list of ids. The
 * store's lists become signals, and items combines them according to the two inputs that control
 * what is offered. The component doesn't keep the selection itself: the parent passes it in and
 * receives the events. Because toNumberItem uses the phone number as the id, the selected ids are
 * phone numbers and not record ids.
 */
import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import { PlainDropdownFilterComponent } from '@ui-kit/filters/plain-dropdown-filter.component';
import { IconKeyboardComponent } from '@ui-kit/icons/icons.component';
import { toNumberItem } from './filter-choices.model';

@Component({
  selector: 'app-business-number-filter',
  imports: [IconKeyboardComponent, PlainDropdownFilterComponent],
  template: `
    <app-plain-dropdown-filter
      label="Business number"
      isSearch
      ignoreSearchWhitespace
      searchPlaceholder="Search by label or number"
      deletedLabel="Former business number"
      [popupWidth]="256"
      [ready]="!isLoading()"
      [items]="items()"
      [selectedIds]="selectedIds()"
      (applied)="applied.emit($event)"
      (cleared)="cleared.emit()"
      (changed)="changed.emit($event)"
    >
      <app-icon-keyboard />
    </app-plain-dropdown-filter>
  `,
})
export class BusinessNumberFilterComponent {
  readonly selectedIds = input<readonly string[]>([]);
  /** With "message", only numbers that can send messages are offered. */
  readonly numbersAllowed = input<'call' | 'calls' | 'message'>('call');
  /**
   * Thanks to booleanAttribute, the bare attribute show-deleted style of use, without a value,
   * counts as true.
   */
  readonly showDeleted = input(false, { transform: booleanAttribute });
  readonly applied = output<string[]>();
  readonly cleared = output();
  readonly changed = output<string[]>();

  private readonly businessNumbersQuery = inject(BusinessNumbersQuery);
  protected readonly isLoading = this.businessNumbersQuery.selectSignal(
    (query) => query.getValue().loading,
  );
  private readonly numbers = toSignal(this.businessNumbersQuery.selectAll(), { initialValue: [] });
  private readonly verifiedNumbers = toSignal(
    this.businessNumbersQuery.smsVerifiedBusinessNumbers$,
    { initialValue: [] },
  );
  private readonly deletedNumbers = toSignal(this.businessNumbersQuery.selectAllDeleted(), {
    initialValue: [],
  });
  protected readonly items = computed(() => {
    // "call" and "calls" both lead to the full list. The verified list replaces it for "message"
    // alone.
    const numbers = this.numbersAllowed() === 'message' ? this.verifiedNumbers() : this.numbers();
    // Deleted numbers are added for messages too, without a check of whether they were verified.
    const deletedNumbers = this.showDeleted() ? this.deletedNumbers() : [];
    // The flag is added after the spread, so it marks the item as deleted whatever toNumberItem
    // returns.
    const deletedItems = deletedNumbers.map((number) => ({
      ...toNumberItem(number),
      deleted: true,
    }));
    return [...numbers.map(toNumberItem), ...deletedItems];
  });
}
