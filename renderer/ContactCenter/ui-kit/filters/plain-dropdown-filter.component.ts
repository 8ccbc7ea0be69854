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

/** Returns the height in px of an item whose label fits into one line. */
const getHeight = ({ value }: PlainFilterItem) =>
  typeof value === 'object' && value.sub ? 44 : 32;

/**
 * A filter with multiple choices from a list of any length. Its content is the icon of the chip.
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
  /** The applied selection. */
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
  /** Emits after `applied` and `cleared`. */
  readonly changed = output<string[]>();

  private readonly rowWindow = viewChild(RowWindowDirective);
  protected readonly isOpen = signal(false);
  protected readonly searchText = signal('');

  private readonly itemLists = computed(() => partition(this.items(), ({ deleted }) => !deleted));
  /** Both lists are empty while the popup is closed. */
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
  protected readonly heights = computed(() => this.rows().map(getHeight));
  protected readonly isEmpty = computed(() => this.isOpen() && this.rows().length === 0);
  /** The indexes of the rows below a divider. */
  protected readonly dividers = computed(() => {
    const [main = [], deleted = []] = this.shownLists();
    const isSearched = this.isSearch() && this.searchText() !== '';
    return [
      isSearched ? null : this.dividerIndex(),
      main.length && deleted.length ? main.length : null,
    ];
  });

  protected readonly committed = computed(() => new Set(this.selectedIds()), {
    equal: isSameSelection,
  });
  /** The selection in the popup, which is not applied yet. */
  protected readonly working = linkedSignal<ReadonlySet<string>>(() => this.committed());
  protected readonly isUnchanged = computed(() =>
    isSameSelection(this.working(), this.committed()),
  );

  protected changeOpen(isOpen: boolean): void {
    if (isOpen) this.working.set(this.committed());
    else this.searchText.set('');
    this.isOpen.set(isOpen);
  }

  protected search(text: string): void {
    if (text === this.searchText()) return;
    this.searchText.set(text);
    this.rowWindow()?.scrollToTop();
  }

  protected toggle(id: string): void {
    const ids = new Set(this.working());
    if (!ids.delete(id)) ids.add(id);
    this.working.set(ids);
  }

  protected apply(): void {
    const ids = [...this.working()];
    this.applied.emit(ids);
    this.changed.emit(ids);
  }

  protected clear(): void {
    this.working.set(new Set());
    this.cleared.emit();
    this.changed.emit([]);
  }
}
