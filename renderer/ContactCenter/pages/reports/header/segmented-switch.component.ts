/*
 * Draws a row of buttons, one per segment, and highlights the one whose id equals the value input.
 * The component keeps no selection of its own: a click just emits the segment's id, and the
 * highlight moves when the parent passes that id back through the value input. A parent that
 * ignores the event therefore leaves the row as it was. The disabled input applies to the whole
 * row at once.
 */
import { NgComponentOutlet } from '@angular/common';
import { booleanAttribute, Component, input, output, type Type } from '@angular/core';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';

/**
 * The id is the loop's track key as well as the emitted value, so ids must be unique within a row.
 * The icon is a component class, which ngComponentOutlet instantiates inside the button.
 */
export type Segment<Id extends string> = { id: Id; label: string; icon: Type<unknown> };

/** A row of icon buttons, one of which is active. */
@Component({
  selector: 'app-segmented-switch',
  imports: [IconLabelDirective, NgComponentOutlet],
  template: `
    @for (segment of segments(); track segment.id) {
      <button
        type="button"
        matTooltipPosition="above"
        [appIconLabel]="segment.label"
        [class.active]="segment.id === value()"
        [attr.aria-pressed]="segment.id === value()"
        [disabled]="disabled()"
        (click)="valueChange.emit(segment.id)"
      >
        <span class="icon--16px"><ng-container *ngComponentOutlet="segment.icon" /></span>
      </button>
    }
  `,
  styles: `
    :host {
      display: inline-flex;
      border: 1px solid var(--border-strong);
      border-radius: var(--radius-m);
      overflow: hidden;
    }
    button {
      display: flex;
      align-items: center;
      justify-content: center;
      width: 32px;
      height: 30px;
      color: var(--text-muted);
      fill: currentColor;
      transition:
        color var(--animation-duration),
        background-color var(--animation-duration);

      &:not(:disabled):hover {
        color: var(--text);
        background: var(--tint-hover);
      }
      &.active,
      &.active:not(:disabled):hover {
        color: var(--on-action);
        background: var(--action);
      }
      &:disabled {
        opacity: 0.4;
      }
      &:focus-visible {
        outline-offset: -2px;
      }
    }
  `,
  host: { role: 'group' },
})
export class SegmentedSwitchComponent<Id extends string> {
  readonly segments = input.required<readonly Segment<Id>[]>();
  /**
   * An id that matches no segment is accepted and leaves all the buttons unhighlighted.
   */
  readonly value = input.required<Id>();
  readonly disabled = input(false, { transform: booleanAttribute });
  /** Emits the id of the clicked button, even if this button is already active. */
  readonly valueChange = output<Id>();
}
