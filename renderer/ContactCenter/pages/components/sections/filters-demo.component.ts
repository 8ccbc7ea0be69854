/*
 * Supplies the state and the sample items for the dropdown filters, whose markup is in a separate
 * template. The selection and the switch are signals, while the items stay fixed.
 */
import { Component, signal } from '@angular/core';
import { DropdownFilterComponent } from '@ui-kit/filters/dropdown-filter.component';
import { PlainDropdownFilterComponent } from '@ui-kit/filters/plain-dropdown-filter.component';
import { PlainFilterItemComponent } from '@ui-kit/filters/plain-filter-item.component';
import type { PlainFilterItem } from '@ui-kit/filters/plain-filter.model';
import { IconColumnsComponent, IconTeamComponent } from '@ui-kit/icons/icons.component';

@Component({
  selector: 'app-filters-demo',
  imports: [
    DropdownFilterComponent,
    IconColumnsComponent,
    IconTeamComponent,
    PlainDropdownFilterComponent,
    PlainFilterItemComponent,
  ],
  templateUrl: './filters-demo.component.html',
})
export class FiltersDemoComponent {
  protected readonly selectedIds = signal<string[]>([]);
  protected readonly isLocalPresence = signal(false);
  /**
   * Each entry tries another case: left out of the search, with a second line, disabled, overlong,
   * plain, or deleted. A value is either a string or an object with main and sub texts, so code
   * that reads it must handle both.
   */
  protected readonly items: PlainFilterItem[] = [
    { id: 'none', value: 'No queue', excludeFromSearch: true, hint: 'Calls that reached nobody' },
    {
      id: 'sales',
      value: { main: 'Sales', sub: 'Ann Weaver, Omar Okafor, Julia Lindt, Marek Duarte' },
    },
    {
      id: 'support',
      value: { main: 'Support', sub: '' },
      disabled: true,
      tooltip: 'You are no member',
    },
    {
      id: 'long',
      value:
        'A queue with a name that does not fit into a single line of the popup, nor into two of them, and not into three',
    },
    { id: 'billing', value: 'Billing' },
    { id: 'old', value: 'Old queue', deleted: true },
  ];
}
