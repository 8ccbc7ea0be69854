/*
 * Shows the controls above a list of users and holds no state of its own. Counts, search text and
 * toggle state come in through inputs, and the user's wishes go out through outputs. The slide
 * toggle is configured with `disableToggleValue`, so a click doesn't flip it by itself: the parent
 * has to react to `onlySelectedToggled` and pass the new value back through `onlySelected`.
 */
import { booleanAttribute, Component, computed, input, output } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { MAT_SLIDE_TOGGLE_DEFAULT_OPTIONS, MatSlideToggle } from '@angular/material/slide-toggle';
import { CountBadgeComponent } from '@ui-kit/badges/count-badge.component';
import {
  NoopCheckboxComponent,
  type NoopCheckboxChange,
} from '@ui-kit/lists/noop-checkbox.component';
import { SearchInputComponent } from '@ui-kit/search/search-input.component';
import { PanelHeadingComponent } from '@ui-kit/widget/panel-heading.component';

/**
 * The search field, the checkbox "Select all" and the toggle "Only selected users" above the list.
 */
@Component({
  selector: 'app-list-header',
  imports: [
    CountBadgeComponent,
    FormsModule,
    MatSlideToggle,
    NoopCheckboxComponent,
    PanelHeadingComponent,
    SearchInputComponent,
  ],
  templateUrl: './list-header.component.html',
  styleUrl: './list-header.component.scss',
  viewProviders: [
    { provide: MAT_SLIDE_TOGGLE_DEFAULT_OPTIONS, useValue: { disableToggleValue: true } },
  ],
})
export class ListHeaderComponent {
  readonly heading = input<string | null>(null);
  readonly onlySelected = input(false, { transform: booleanAttribute });
  readonly selectedToggleDisabled = input(false, { transform: booleanAttribute });
  readonly selectedCount = input.required<number>();
  readonly totalCount = input.required<number>();
  readonly search = input('');
  /** The number of selectable users in the list. */
  readonly visibleCount = input(0);
  readonly loading = input(false, { transform: booleanAttribute });
  readonly searchUpdated = output<string | null>();
  /** Emits the new state of the toggle. */
  readonly onlySelectedToggled = output<boolean>();
  readonly selectAll = output<NoopCheckboxChange>();
  readonly cancelClicked = output<true>();

  /**
   * With "Only selected users" on, this is true whatever the counts are. Otherwise the counts must
   * be equal: 3 of 3 gives true and 2 of 3 gives false. Two zero counts are equal as well.
   */
  protected readonly isAllSelected = computed(
    () => this.onlySelected() || this.selectedCount() === this.totalCount(),
  );
}
