/*
 * Turns the stored record lists into display rows and reports what the user does with them through
 * outputs, without changing any list itself. The rows follow from two signals, the lists in
 * `RecordListsQuery` and the search text, so a change to either one rebuilds them. The selection
 * belongs to the parent: it comes in as `selectedId`, and a new choice goes out through `changed`.
 * Once the selected list is among the loaded ones, an effect scrolls its row into view.
 */
import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  output,
  signal,
} from '@angular/core';
import { MatRadioButton, MatRadioGroup } from '@angular/material/radio';
import { AutodialerAccessControlService } from '@data/access/autodialer-access-control.service';
import { filterRecordListsByName, NEW_LIST_ID } from '@data/record-lists/record-list.model';
import { RecordListsQuery } from '@data/record-lists/record-lists.query';
import { ClickGuardDirective } from '@ui-kit/directives/click-guard.directive';
import { ScrollableContainerComponent } from '@ui-kit/scroll/scrollable-container.component';
import { SearchHighlightDirective } from '@ui-kit/search/search-highlight.directive';
import { SearchInputComponent } from '@ui-kit/search/search-input.component';
import { formatThousands } from '@ui-kit/text/format-thousands.model';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { RecordListActionComponent } from './record-list-action.component';
import { IconDividerComponent } from './record-list-icons.component';
import { FormsModule } from '@angular/forms';

/** Lets the user choose between the saved record lists and a new list. */
@Component({
  selector: 'app-record-lists',
  imports: [
    ClickGuardDirective,
    CutTextDirective,
    FormsModule,
    IconDividerComponent,
    MatRadioButton,
    MatRadioGroup,
    RecordListActionComponent,
    ScrollableContainerComponent,
    SearchHighlightDirective,
    SearchInputComponent,
  ],
  templateUrl: './record-lists.component.html',
  styleUrl: './record-lists.component.scss',
})
export class RecordListsComponent {
  /**
   * Either the id of a saved list or `NEW_LIST_ID`. The code in this class only reads it, so the
   * parent has to pass the new id back after `changed`.
   */
  readonly selectedId = input.required<string>();
  readonly allowEditingFile = input(true, { transform: booleanAttribute });

  readonly changed = output<string>();
  readonly append = output<string>();
  readonly replace = output<string>();
  readonly delete = output<string>();
  readonly download = output<{ id: string; name: string }>();

  private readonly recordListsQuery = inject(RecordListsQuery);

  protected readonly newListId = NEW_LIST_ID;
  protected readonly mayEditLists = inject(AutodialerAccessControlService).mayEditLists();
  protected readonly isLoading = this.recordListsQuery.selectSignal(
    (query) => query.getValue().loading,
  );
  protected readonly searchText = signal<string | null>(null);
  private readonly lists = this.recordListsQuery.selectSignal((query) => query.getAll());
  /**
   * The number of area codes is the number of keys, not the sum of their counts: `{ '212': 40,
   * '646': 3 }` gives "2 unique area codes". A search text of null is passed on as an empty
   * string.
   */
  protected readonly rows = computed(() =>
    filterRecordListsByName(this.lists(), this.searchText() ?? '').map(
      ({ id, name, validLines, areaCodeCounts }) => ({
        id,
        name,
        records: `${formatThousands(validLines)} records`,
        areaCodes: `${areaCodeCounts ? Object.keys(areaCodeCounts).length : ''} unique area codes`,
      }),
    ),
  );
  /** The id of the selected list. Null for a new list, and until the list has been loaded. */
  private readonly shownId = computed(
    () => this.lists().find(({ id }) => id === this.selectedId())?.id ?? null,
  );
  /**
   * Text that consists only of spaces doesn't count as a search: it is trimmed to an empty string,
   * which gives false, as null does.
   */
  protected readonly isSearching = computed(() => !!this.searchText()?.trim());

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // Runs after rendering, because the row with the class `selected` must be in the DOM before it
    // can be found. The effect depends only on `shownId`, so a reload of the lists that yields the
    // same id doesn't run it again and leaves the user's scroll position alone.
    afterRenderEffect(() => {
      // `nearest` scrolls no further than needed, and not at all if the row is already fully
      // visible.
      if (this.shownId()) host.querySelector('.selected')?.scrollIntoView({ block: 'nearest' });
    });
  }

  /**
   * Handles a click on "New record list" while this option is already selected. The radio button
   * doesn't emit then, but the click still has to cancel "Replace".
   */
  protected reselectNewList(): void {
    // While a saved list is selected, nothing is emitted here, since the radio button then reports
    // the change itself.
    if (this.selectedId() === NEW_LIST_ID) this.changed.emit(NEW_LIST_ID);
  }
}
