import { booleanAttribute, Component, input, output } from '@angular/core';
import { MatCheckbox } from '@angular/material/checkbox';
import { IconBadgeComponent } from '@ui-kit/badges/icon-badge.component';
import { IconInfoComponent, IconXCircleComponent } from '@ui-kit/icons/icons.component';
import { SearchHighlightDirective } from '@ui-kit/search/search-highlight.directive';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';

export type ListItem = {
  id: string;
  title: string;
  subText: string;
  isDisabled?: boolean;
  /** There is something to know about the entry. */
  showNotice?: boolean;
  isDeleted?: boolean;
};
export type ListItemChange = { item: ListItem; checked: boolean };

/** A row of a list to select from; a click anywhere on it ticks its box. */
@Component({
  selector: 'app-list-item',
  imports: [
    CutTextDirective,
    IconBadgeComponent,
    IconInfoComponent,
    IconXCircleComponent,
    MatCheckbox,
    SearchHighlightDirective,
  ],
  templateUrl: './list-item.component.html',
  styleUrl: './list-item.component.scss',
})
export class ListItemComponent {
  readonly item = input.required<ListItem>();
  readonly checked = input(false, { transform: booleanAttribute });
  /** Draws a placeholder, whatever the item holds. */
  readonly loading = input(false, { transform: booleanAttribute });
  readonly idTest = input<string | null>();
  readonly searchHighlight = input('');

  readonly changed = output<ListItemChange>();
}
