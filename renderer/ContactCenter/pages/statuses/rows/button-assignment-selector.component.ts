/*
 * Shows a button with projected icon and name that opens the menu passed in by the parent, and
 * reports when that menu opens or closes. The tooltip depends on whether the button is disabled.
 */
import { booleanAttribute, Component, computed, input, output } from '@angular/core';
import { type MatMenu, MatMenuTrigger } from '@angular/material/menu';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import type { TooltipContent } from '@ui-kit/tooltip/tooltip.model';

/**
 * The right part of a status row: a button that opens a menu. The parent component provides the
 * button's icon.
 */
@Component({
  selector: 'app-button-assignment-selector',
  imports: [MatMenuTrigger, TooltipDirective],
  template: `
    <!-- The tooltip is on a wrapper, because a disabled button can't show one. -->
    <span
      class="wrapper"
      [appTooltip]="tooltip()"
      [appTooltipCursor]="disabled() ? 'help' : undefined"
    >
      <button
        type="button"
        #trigger="matMenuTrigger"
        [class.active]="trigger.menuOpen"
        [class.highlighted]="highlighted()"
        [disabled]="disabled()"
        [matMenuTriggerFor]="menu()"
        (menuOpened)="menuStateChange.emit(true)"
        (menuClosed)="menuStateChange.emit(false)"
      >
        <ng-content />
        <span class="name">{{ name() }}</span>
      </button>
    </span>
  `,
  styleUrl: './button-assignment-selector.component.scss',
})
export class ButtonAssignmentSelectorComponent {
  /**
   * With null, a click opens nothing.
   */
  readonly menu = input<MatMenu | null>(null);
  readonly name = input.required<string>();
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly highlighted = input(false, { transform: booleanAttribute });
  readonly baseTooltip = input<TooltipContent>();
  readonly disabledTooltip = input<TooltipContent>();
  /**
   * Emits true on opening and false on closing. The editor container uses such a flag to remember
   * whose menu is open.
   */
  readonly menuStateChange = output<boolean>();

  /**
   * A disabled button without a `disabledTooltip` gets undefined, not the name. The name stands in
   * only if `baseTooltip` is null or undefined, so an empty string is kept.
   */
  protected readonly tooltip = computed(() =>
    this.disabled() ? this.disabledTooltip() : (this.baseTooltip() ?? this.name()),
  );
}
