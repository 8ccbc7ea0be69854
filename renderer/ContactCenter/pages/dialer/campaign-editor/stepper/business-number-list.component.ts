/*
 * Splits a list of business numbers in two: the first `maxVisible` are rendered below each other,
 * and the rest go into a Material menu behind a button that shows how many there are. Both parts
 * are slices of the same input at the same index, so together they contain each entry once and in
 * the input's order. The rows are tracked by their `number` property, so this value should be
 * unique within the list. The menu's content is a lazy template, so the hidden items aren't
 * created before the menu opens.
 */
import { Component, computed, input } from '@angular/core';
import { MatMenu, MatMenuContent, MatMenuTrigger } from '@angular/material/menu';
import { BusinessNumberItemComponent } from '@data/business-numbers/business-number-item.component';
import type { BusinessNumber } from '@data/business-numbers/business-number.model';
import {
  DropdownHoverDirective,
  DropdownHoverHostDirective,
} from '@ui-kit/directives/dropdown-hover.directive';

/** Shows up to `maxVisible` business numbers, and the rest in a menu. */
@Component({
  selector: 'app-business-number-list',
  imports: [
    BusinessNumberItemComponent,
    DropdownHoverDirective,
    DropdownHoverHostDirective,
    MatMenu,
    MatMenuContent,
    MatMenuTrigger,
  ],
  template: `
    @for (number of visibleNumbers(); track number.number) {
      <app-business-number-item wide accentLabel [businessNumber]="number" />
    }
    @if (hiddenNumbers().length; as count) {
      <button
        type="button"
        #trigger="matMenuTrigger"
        #hoverHost="hoverHost"
        [matMenuTriggerFor]="menu"
        [appDropdownHoverHost]="trigger"
      >
        +{{ count }}
      </button>
      <mat-menu #menu>
        <ng-template matMenuContent>
          <ul tabindex="-1" [appDropdownHover]="hoverHost">
            @for (number of hiddenNumbers(); track number.number) {
              <li>
                <app-business-number-item wide accentLabel [businessNumber]="number" />
              </li>
            }
          </ul>
        </ng-template>
      </mat-menu>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      align-items: flex-start;
      gap: var(--space-s);
      min-width: 0;
    }
    app-business-number-item {
      max-width: 100%;
    }
    button {
      min-width: 32px;
      height: 20px;
      padding: 0 var(--space-s);
      border-radius: var(--radius-round);
      background: var(--color-primary-120);
      font: var(--text-small-strong);

      &:hover {
        background: var(--color-accent-120);
      }
    }
    ul {
      display: flex;
      flex-direction: column;
      gap: var(--space-m);
      max-height: 320px;
      padding: var(--space-s) var(--space-m);
      overflow-y: auto;
    }
  `,
})
export class BusinessNumberListComponent {
  readonly numbers = input<readonly BusinessNumber[]>([]);
  /** If this is 0 or not set, all numbers are visible. */
  readonly maxVisible = input<number>();

  /**
   * `||` instead of `??` makes 0 mean "no limit" as well. Infinity then needs no special case
   * below: `slice(0, Infinity)` returns the whole list, and `slice(Infinity)` an empty one.
   */
  private readonly visibleCount = computed(() => this.maxVisible() || Infinity);
  protected readonly visibleNumbers = computed(() => this.numbers().slice(0, this.visibleCount()));
  /**
   * With 5 numbers and a limit of 3, this has 2 entries and the button shows +2. With no entries,
   * the length is 0, so the template renders neither the button nor the menu.
   */
  protected readonly hiddenNumbers = computed(() => this.numbers().slice(this.visibleCount()));
}
