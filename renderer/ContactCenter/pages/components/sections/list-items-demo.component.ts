/*
 * Shows a list with a checkbox on each row and a select-all box, driven by one set of chosen ids.
 * Rows and the select-all box get their checked state from that set, and their change events lead
 * to a new set being written. The search text is passed to the rows for highlighting and does not
 * filter them.
 */
import { Component, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import {
  ListItemComponent,
  type ListItem,
  type ListItemChange,
} from '@ui-kit/lists/list-item.component';
import {
  NoopCheckboxComponent,
  type NoopCheckboxChange,
} from '@ui-kit/lists/noop-checkbox.component';
import { SearchInputComponent } from '@ui-kit/search/search-input.component';

@Component({
  selector: 'app-list-items-demo',
  imports: [FormsModule, ListItemComponent, NoopCheckboxComponent, SearchInputComponent],
  template: `
    <h2>List items</h2>
    <div class="demo-panel light column">
      <app-search-input placeholder="Search..." [(ngModel)]="search" />
      <app-noop-checkbox
        [checked]="chosenIds().size === items.length"
        [indeterminate]="chosenIds().size > 0 && chosenIds().size < items.length"
        (changed)="toggleAll($event)"
        >Select all</app-noop-checkbox
      >
      @for (item of items; track item.id) {
        <app-list-item
          [item]="item"
          [checked]="chosenIds().has(item.id)"
          [searchHighlight]="search()"
          (changed)="toggle($event)"
        />
      }
      <app-list-item loading [item]="items[0]" />
    </div>
  `,
  styles: `
    .demo-panel {
      gap: 4px;
      width: 360px;
    }
    app-list-item {
      width: 100%;
    }
  `,
})
export class ListItemsDemoComponent {
  protected readonly search = signal('55');
  /**
   * One of the four ids is chosen at first, so the select-all box starts as indeterminate: 1 > 0
   * and 1 < 4.
   */
  protected readonly chosenIds = signal<ReadonlySet<string>>(new Set(['support']));
  /**
   * The tuple type promises at least one item, so items[0] in the loading row is a ListItem even
   * under strict index checks.
   */
  protected readonly items: [ListItem, ...ListItem[]] = [
    { id: 'support', title: 'Support office', subText: '+1 (555) 010-0142' },
    { id: 'sales', title: 'Sales', subText: '+1 (555) 010-0143', showNotice: true },
    {
      id: 'old',
      title: 'Pizza <delivery> in the north of Green Valley',
      subText: '+1 (555) 010-0144',
      isDeleted: true,
      showNotice: true,
    },
    { id: 'locked', title: 'Billing', subText: '+1 (555) 010-0145', isDisabled: true },
  ];

  protected toggle({ item, checked }: ListItemChange): void {
    // Copies the set because a signal compares by reference, and adding to the current one would
    // not notify the template.
    const ids = new Set(this.chosenIds());
    if (checked) ids.add(item.id);
    else ids.delete(item.id);
    this.chosenIds.set(ids);
  }

  protected toggleAll({ source, checked }: NoopCheckboxChange): void {
    // With one of four rows chosen the source is indeterminate, so the result is empty whatever
    // checked says. With none chosen, checked yields all four ids. Disabled rows count too, which
    // the size comparison with items.length in the template relies on.
    const ids = checked && !source.indeterminate ? this.items.map(({ id }) => id) : [];
    this.chosenIds.set(new Set(ids));
  }
}
