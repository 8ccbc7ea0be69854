import { SlicePipe } from '@angular/common';
import {
  booleanAttribute,
  Component,
  computed,
  input,
  linkedSignal,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { MatTooltip } from '@angular/material/tooltip';
import { partition } from '@core/utils/array-utils.model';
import { ArrowKeysDirective } from '@ui-kit/directives/arrow-keys.directive';
import { RowWindowDirective } from '@ui-kit/scroll/row-window.directive';
import { ScrollableContainerComponent } from '@ui-kit/scroll/scrollable-container.component';
import { DropdownFilterComponent } from './dropdown-filter.component';
import { PlainFilterItemComponent } from './plain-filter-item.component';
import { isSameSelection, type PlainFilterItem, selectItemsBySearch } from './plain-filter.model';

/** Estimates the height of a row in px, assuming that its text doesn't wrap. */
const getRowHeight = ({ value }: PlainFilterItem) =>
  typeof value === 'object' && value.sub ? 44 : 32;

/**
 * A filter that lets the user select several items from a list of any length. The content of this
 * element is used as the chip's icon.
 */
@Component({
  selector: 'app-plain-dropdown-filter',
  imports: [
    ArrowKeysDirective,
    DropdownFilterComponent,
    MatTooltip,
    PlainFilterItemComponent,
    RowWindowDirective,
    ScrollableContainerComponent,
    SlicePipe,
  ],
  templateUrl: './plain-dropdown-filter.component.html',
  styleUrl: './plain-dropdown-filter.component.scss',
})
export class PlainDropdownFilterComponent {
  readonly label = input.required<string>();
  readonly items = input<readonly PlainFilterItem[]>([]);
  /** The ids of the items that the user has selected and applied. */
  readonly selectedIds = input<readonly string[] | null>();
  readonly isSearch = input(false, { transform: booleanAttribute });
  readonly searchPlaceholder = input('Search...');
  readonly ignoreSearchWhitespace = input(false, { transform: booleanAttribute });
  readonly ignoreSearchSub = input(false, { transform: booleanAttribute });
  /** The index of the item below the divider. A search hides the divider. */
  readonly dividerIndex = input<number | null>();
  readonly deletedLabel = input<string>();
  readonly ready = input(true, { transform: booleanAttribute });
  readonly popupWidth = input(320);
  readonly primaryView = input(false, { transform: booleanAttribute });
  readonly tooltip = input<string>();
  readonly itemVariant = input<'checkbox' | 'toggle'>('checkbox');
  readonly idTest = input<string>();

  readonly applied = output<string[]>();
  readonly cleared = output();
  /** Emits the new selection after `applied` or `cleared`. */
  readonly changed = output<string[]>();

  private readonly rowWindow = viewChild(RowWindowDirective);
  protected readonly isOpen = signal(false);
  protected readonly searchText = signal('');

  private readonly itemLists = computed(() => partition(this.items(), ({ deleted }) => !deleted));
  /**
   * Two lists of items that match the search: first the existing ones, then the deleted ones. Both
   * are empty while the popup is closed.
   */
  private readonly shownLists = computed(() => {
    if (!this.isOpen()) return [[], []];
    const searchText = this.isSearch() ? this.searchText() : '';
    const search = {
      ignoreWhitespace: this.ignoreSearchWhitespace(),
      ignoreSub: this.ignoreSearchSub(),
    };
    return this.itemLists().map((items) => selectItemsBySearch(items, searchText, search));
  });
  protected readonly rows = computed(() => this.shownLists().flat());
  protected readonly heights = computed(() => this.rows().map(getRowHeight));
  protected readonly isEmpty = computed(() => this.isOpen() && this.rows().length === 0);
  /** The indexes of the rows that have a divider above them. */
  protected readonly dividers = computed(() => {
    const [main = [], deleted = []] = this.shownLists();
    const isSearched = this.isSearch() && this.searchText() !== '';
    return [
      isSearched ? null : this.dividerIndex(),
      main.length && deleted.length ? main.length : null,
    ];
  });

  protected readonly appliedIds = computed(() => new Set(this.selectedIds()), {
    equal: isSameSelection,
  });
  /** The ids of the items that are selected in the popup but not applied yet. */
  protected readonly draftIds = linkedSignal<ReadonlySet<string>>(() => this.appliedIds());
  protected readonly isUnchanged = computed(() =>
    isSameSelection(this.draftIds(), this.appliedIds()),
  );

  protected changeOpen(isOpen: boolean): void {
    if (isOpen) this.draftIds.set(this.appliedIds());
    else this.searchText.set('');
    this.isOpen.set(isOpen);
  }

  protected search(text: string): void {
    if (text === this.searchText()) return;
    this.searchText.set(text);
    this.rowWindow()?.scrollToTop();
  }

  protected toggle(id: string): void {
    const ids = new Set(this.draftIds());
    if (ids.has(id)) ids.delete(id);
    else ids.add(id);
    this.draftIds.set(ids);
  }

  protected apply(): void {
    const ids = [...this.draftIds()];
    this.applied.emit(ids);
    this.changed.emit(ids);
  }

  protected clear(): void {
    this.draftIds.set(new Set());
    this.cleared.emit();
    this.changed.emit([]);
  }
}
