import {
  afterNextRender,
  booleanAttribute,
  Component,
  computed,
  type ElementRef,
  inject,
  Injector,
  input,
  output,
  viewChild,
} from '@angular/core';
import { SearchHighlightDirective } from '@ui-kit/search/search-highlight.directive';
import { transformText } from '@ui-kit/search/search-highlight.model';
import { CellMenuComponent } from './cell-menu.component';
import { EmptyMarkComponent } from './empty-mark.component';

/** Shows the beginning of a text, or its match with the search, and opens the whole of it. */
@Component({
  selector: 'app-long-text',
  imports: [CellMenuComponent, EmptyMarkComponent, SearchHighlightDirective],
  template: `
    @if (text()) {
      <app-cell-menu [details]="details" [closesOnClick]="closesOnClick()" (opened)="opened.emit()">
        <!-- Only a single line can be cut around a match. -->
        <span
          [class]="wide() && !search() ? 'two-lines' : 'line'"
          appSearchHighlightSubstr
          [appSearchHighlight]="search()"
          >{{ text() }}</span
        >
      </app-cell-menu>
    } @else {
      <app-empty-mark />
    }
    <ng-template #details>
      <p #whole class="whole" tabindex="0" [innerHTML]="markedText()"></p>
    </ng-template>
  `,
  styleUrl: './long-text.component.scss',
})
export class LongTextComponent {
  readonly text = input.required<string | null | undefined>();
  readonly wide = input(false, { transform: booleanAttribute });
  readonly search = input('');
  /** Closes the menu on a click in it. */
  readonly closesOnClick = input(false, { transform: booleanAttribute });
  readonly opened = output();

  /** The directive would join the first two lines. */
  protected readonly markedText = computed(() => transformText(this.text() ?? '', this.search()));

  private readonly injector = inject(Injector);
  private readonly whole = viewChild<ElementRef<HTMLElement>>('whole');

  /** The match can stand far below. */
  protected showMatch(): void {
    const scroll = () =>
      this.whole()
        ?.nativeElement.querySelector('.text-highlight-search')
        ?.scrollIntoView({ block: 'nearest' });
    afterNextRender(scroll, { injector: this.injector });
  }
}
