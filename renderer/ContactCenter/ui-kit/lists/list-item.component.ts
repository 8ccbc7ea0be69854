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
  /** Shows an info icon on the checkbox. */
  showNotice?: boolean;
  isDeleted?: boolean;
};
export type ListItemChange = { item: ListItem; checked: boolean };

/** A selectable row of a list. A click anywhere on it toggles its checkbox. */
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
  /** Whether a loading placeholder is shown instead of the item. */
  readonly loading = input(false, { transform: booleanAttribute });
  readonly idTest = input<string | null>();
  readonly searchHighlight = input('');

  readonly changed = output<ListItemChange>();
}
