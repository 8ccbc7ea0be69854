/*
 * Shows the current page size on a button that opens a menu with the preset sizes. The menu
 * identifies its choices by strings while the inputs and the output use numbers, so sizes are
 * converted on the way in and back on the way out. The component doesn't store the choice: the
 * button shows the new size once the parent has updated the size input.
 */
import { booleanAttribute, Component, computed, input, output } from '@angular/core';
import { MatMenuTrigger } from '@angular/material/menu';
import { IconChevronDownComponent, IconCloseComponent } from '@ui-kit/icons/icons.component';
import { ChoiceMenuComponent } from '@ui-kit/menus/choice-menu.component';

/**
 * Lets the user choose the number of rows per page. Choosing the current number again opens the
 * first page.
 */
@Component({
  selector: 'app-page-size-selector',
  imports: [ChoiceMenuComponent, IconChevronDownComponent, IconCloseComponent, MatMenuTrigger],
  template: `
    <span class="label" id="page-size-label">Rows</span>
    <button
      #trigger="matMenuTrigger"
      type="button"
      class="size"
      aria-labelledby="page-size-label page-size"
      [disabled]="disabled()"
      [matMenuTriggerFor]="menu.menu()"
    >
      <span id="page-size">{{ size() }}</span>
      @if (trigger.menuOpen) {
        <app-icon-close class="icon--16px" />
      } @else {
        <app-icon-chevron-down class="icon--16px" />
      }
    </button>
    <app-choice-menu
      #menu
      [choices]="choices()"
      [chosenId]="chosenId()"
      [width]="112"
      (chosen)="choose($event)"
    />
  `,
  styleUrl: './page-size-selector.component.scss',
})
export class PageSizeSelectorComponent {
  readonly size = input.required<number>();
  readonly presetValues = input.required<readonly number[]>();
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly sizeChange = output<number>();

  protected readonly choices = computed(() =>
    this.presetValues().map((value) => ({ id: String(value), label: String(value) })),
  );
  /**
   * Must be built in the same way as the ids in choices, or the current size wouldn't be marked. A
   * size outside the presets matches no choice, but the button still shows it.
   */
  protected readonly chosenId = computed(() => String(this.size()));

  protected choose(id: string): void {
    // Reverses the String call in choices: 50 becomes "50" in the menu and 50 again here.
    this.sizeChange.emit(Number(id));
  }
}
