/*
 * Renders text in a cell as the trigger of a menu whose details hold the whole text. The same
 * search string goes to both places, so a match is marked in the cell and in the opened text.
 * Null, undefined and an empty string all lead to the empty mark, without a menu.
 */
import { booleanAttribute, Component, input, output } from '@angular/core';
import { SearchHighlightDirective } from '@ui-kit/search/search-highlight.directive';
import { CellMenuComponent } from './cell-menu.component';
import { EmptyMarkComponent } from './empty-mark.component';
import { WholeTextComponent } from './whole-text.component';

/**
 * Shows the beginning of a long text, or the part that matches the search. A click opens the full
 * text.
 */
@Component({
  selector: 'app-long-text',
  imports: [CellMenuComponent, EmptyMarkComponent, SearchHighlightDirective, WholeTextComponent],
  template: `
    @if (text(); as text) {
      <app-cell-menu [details]="details" [closesOnClick]="closesOnClick()" (opened)="opened.emit()">
        <!-- Only single-line text can be shortened around a match. -->
        <span
          [class]="wide() && !search() ? 'two-lines' : 'line'"
          appSearchHighlightSubstr
          [appSearchHighlight]="search()"
          >{{ text }}</span
        >
      </app-cell-menu>
      <ng-template #details>
        <app-whole-text [text]="text" [search]="search()" />
      </ng-template>
    } @else {
      <app-empty-mark />
    }
  `,
  styles: `
    @use 'lines';

    :host {
      @include lines.whole-cell;
    }
    .line {
      @include lines.text;
    }
    .two-lines {
      @include lines.two-lines;
    }
  `,
})
export class LongTextComponent {
  readonly text = input.required<string | null | undefined>();
  readonly wide = input(false, { transform: booleanAttribute });
  /**
   * A search overrides `wide`: a wide cell shows two lines while this is empty and goes back to
   * one line once it has text.
   */
  readonly search = input('');
  /** Whether a click inside the menu closes it. */
  readonly closesOnClick = input(false, { transform: booleanAttribute });
  /**
   * Passes on the `opened` event of the cell menu, so that a parent can report the view. It can't
   * fire for empty text, because no menu is rendered then.
   */
  readonly opened = output();
}
