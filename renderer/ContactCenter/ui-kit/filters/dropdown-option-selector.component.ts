/*
 * Offers a searchable list of options in a Material menu and emits the chosen one when the user
 * applies it. The search text and the pending choice are signals, and the visible rows and the
 * empty message are derived from them and the options. The choice stays pending until
 * `applyChoice` emits its id, clears it and closes the menu.
 */
import { Component, computed, input, output, signal, viewChild } from '@angular/core';
import { MatMenu, MatMenuContent } from '@angular/material/menu';
import { ArrowKeysDirective } from '@ui-kit/directives/arrow-keys.directive';
import { IconCheckComponent } from '@ui-kit/icons/icons.component';
import { SearchHighlightDirective } from '@ui-kit/search/search-highlight.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import type { TooltipContent } from '@ui-kit/tooltip/tooltip.model';
import { FilterPopupComponent, noSearchResults } from './filter-popup.component';

type Option = { id: string; label: string; disabled?: boolean; tooltip?: TooltipContent | null };
/** An option, or a divider between options. */
export type DropdownSelectorOption =
  | (Option & { isDelimiter?: false })
  | ({ isDelimiter: true } & Partial<Record<keyof Option, never>>);

/**
 * A menu in which the user chooses one option. The parent component provides the button that opens
 * the menu: `[matMenuTriggerFor]="selector.matMenu()"`
 */
@Component({
  selector: 'app-dropdown-option-selector',
  exportAs: 'optionSelector',
  imports: [
    ArrowKeysDirective,
    FilterPopupComponent,
    IconCheckComponent,
    MatMenu,
    MatMenuContent,
    SearchHighlightDirective,
    TooltipDirective,
  ],
  templateUrl: './dropdown-option-selector.component.html',
  styleUrl: './dropdown-option-selector.component.scss',
})
export class DropdownOptionSelectorComponent {
  readonly options = input<readonly DropdownSelectorOption[]>([]);
  readonly apply = output<string>();
  /**
   * Available only after this component's view has been created. Reading it earlier throws an
   * error.
   */
  readonly matMenu = viewChild.required(MatMenu);

  // Closing the popup keeps the search text and the selection. Only "Apply" resets the selection.
  protected readonly searchText = signal('');
  /**
   * The id of the option that is chosen but not yet applied, or null if there is none.
   */
  protected readonly chosenId = signal<string | null>(null);

  protected readonly visibleOptions = computed(() => {
    const query = this.searchText().toLowerCase();
    if (!query) return this.options();
    // Dividers have no label, so any search removes them. With "Anna", a divider and "Boris", the
    // query "BO" leaves only "Boris". Spaces in the query count too.
    return this.options().filter(({ label }) => label?.toLowerCase().includes(query));
  });
  /**
   * Also applies without a search if there are no options at all. A divider counts as a visible
   * entry.
   */
  protected readonly empty = computed(() =>
    this.visibleOptions().length === 0 ? noSearchResults : null,
  );

  protected applyChoice(): void {
    const id = this.chosenId();
    // Compares with null, so that an empty string would still count as an id.
    if (id === null) return;
    this.apply.emit(id);
    this.chosenId.set(null);
    this.close();
  }

  protected close(): void {
    // The menu's trigger listens to this event and closes the menu, so this component needs no
    // reference to the trigger.
    this.matMenu().closed.emit();
  }
}
