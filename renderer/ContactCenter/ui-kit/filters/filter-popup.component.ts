import { CdkTrapFocus } from '@angular/cdk/a11y';
import {
  afterNextRender,
  booleanAttribute,
  Component,
  ElementRef,
  inject,
  input,
  output,
} from '@angular/core';
import { FormsModule } from '@angular/forms';
import { WarningMarkButtonComponent } from '@ui-kit/buttons/warning-mark-button.component';
import { PopupBodyDirective } from '@ui-kit/popup/popup-body.directive';
import { SearchInputComponent } from '@ui-kit/search/search-input.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';

/** The text shown in a popup that has no options. */
export type EmptyChoice = { title: string; description?: string };
export const noSearchResults: EmptyChoice = {
  title: 'No results found',
  description: 'Please refine your search criteria and try again',
};

/** Elements that handle typed characters themselves. */
const textFields = 'input:not([type=checkbox], [type=radio]), textarea, select';

/**
 * The content of a filter popup, with "Cancel" and "Apply" buttons. The popup gets the focus when
 * it opens, so that Escape closes it and typing starts a search.
 */
@Component({
  selector: 'app-filter-popup',
  imports: [FormsModule, SearchInputComponent, TooltipDirective, WarningMarkButtonComponent],
  templateUrl: './filter-popup.component.html',
  styleUrl: './filter-popup.component.scss',
  hostDirectives: [CdkTrapFocus, PopupBodyDirective],
  host: {
    tabindex: '-1',
    '[class.large]': 'large()',
    '(keydown)': 'startSearch($event)',
  },
})
export class FilterPopupComponent {
  readonly isSearch = input(false, { transform: booleanAttribute });
  readonly searchText = input('');
  readonly searchPlaceholder = input('Search...');
  readonly searchDisabled = input(false, { transform: booleanAttribute });
  /** Shown instead of the content if there is nothing to choose from. */
  readonly empty = input<EmptyChoice | null>(null);
  readonly applyDisabled = input(false, { transform: booleanAttribute });
  readonly applyWarning = input(false, { transform: booleanAttribute });
  readonly applyWarningText = input('');
  readonly large = input(false, { transform: booleanAttribute });
  /** The prefix of the `id-test` attributes. */
  readonly testId = input('dropdown');

  readonly searchTextChange = output<string>();
  readonly cancelled = output();
  readonly applied = output();

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  constructor() {
    afterNextRender(() => this.element.focus({ preventScroll: true }));
  }

  protected startSearch({ target, key, ctrlKey, metaKey }: KeyboardEvent): void {
    const isTypedCharacter = key.length === 1 && key !== ' ' && !ctrlKey && !metaKey;
    const isForTextField = target instanceof Element && target.matches(textFields);
    if (!this.isSearch() || !isTypedCharacter || isForTextField) return;
    // Focuses the search field, so that the browser inserts the typed character there.
    const searchField = this.element.querySelector('input');
    searchField?.select();
  }
}
