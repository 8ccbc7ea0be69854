/*
 * Renders a heading with an optional count badge and an optional add button, above the content
 * that the parent projects. The inputs alone decide what appears, and the component keeps no state
 * of its own. A click on the button is only passed on as an event, so the parent has to react to
 * it.
 */
import { Component, input, output } from '@angular/core';
import { CountBadgeComponent } from '@ui-kit/badges/count-badge.component';
import { TertiaryButtonComponent } from '@ui-kit/buttons/tertiary-button.component';
import { IconPlusComponent } from '@ui-kit/icons/icons.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';

/**
 * `disabled` also picks the text: `disabledTooltip` if true, otherwise `tooltip`. The editor
 * container passes an empty `disabledTooltip` when the button is locked for a passing reason, such
 * as a save.
 */
export type AddMoreOptions = { disabled: boolean; tooltip: string; disabledTooltip: string };

/** Lists the statuses of one kind, such as "Manual" or "Automatic", under a heading. */
@Component({
  selector: 'app-statuses-editor-group',
  imports: [CountBadgeComponent, IconPlusComponent, TertiaryButtonComponent, TooltipDirective],
  template: `
    <header>
      <h3 [appTooltip]="headerTooltip()">{{ header() }}</h3>
      @if (counter(); as counter) {
        <app-count-badge size="small" [current]="counter.current" [total]="counter.max" />
      }
      @if (addMoreOptions(); as options) {
        <!-- The tooltip is on a wrapper, because a disabled button can't show one. -->
        <span
          class="add"
          appTooltipPosition="left"
          [appTooltip]="options.disabled ? options.disabledTooltip : options.tooltip"
        >
          <button
            app-tertiary-button
            type="button"
            appearance="stroke"
            aria-label="Add status"
            [disabled]="options.disabled"
            (click)="startAddNewStatus.emit()"
          >
            <app-icon-plus />
          </button>
        </span>
      }
    </header>
    <ng-content />
  `,
  styles: `
    :host {
      display: block;
    }
    header {
      display: flex;
      align-items: center;
      gap: 8px;
      height: 24px;
      margin-bottom: 8px;
    }
    h3 {
      color: var(--text-muted);
      font: var(--text-body-strong);
    }
    .add {
      margin-left: auto;
    }
    button:disabled {
      pointer-events: none;
    }
  `,
})
export class StatusesEditorGroupComponent {
  readonly header = input.required<string>();
  readonly headerTooltip = input<string>();
  /**
   * The badge is left out if this is undefined. A count of 0 still shows, because the template
   * tests the object and not the number.
   */
  readonly counter = input<{ current: number; max: number }>();
  /**
   * Without options, the heading has no add button at all.
   */
  readonly addMoreOptions = input<AddMoreOptions>();
  readonly startAddNewStatus = output();
}
