/*
 * Edits the threshold in a number field and emits it when the user saves, either with the check
 * button or through the field's own save event. Both ways lead to onSave(), which repeats the
 * checks of the button because the disabled state doesn't hold back the field's event. The form
 * control owns the value, and a signal mirrors its validity for the template.
 */
import { Component, inject, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule, Validators } from '@angular/forms';
import { SupervisorStatisticsQuery } from '@data/statistics/supervisor-statistics.query';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { TertiaryButtonComponent } from '@ui-kit/buttons/tertiary-button.component';
import { IconCheckComponent, IconInfoComponent } from '@ui-kit/icons/icons.component';
import { InputInlineBaseComponent } from '@ui-kit/inputs/input-inline.component';
import type { InputText } from '@ui-kit/inputs/input.model';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { map } from 'rxjs';

/** Lets the user set how quickly a call must be answered to count towards the service level. */
@Component({
  selector: 'app-statistics-threshold-selector',
  imports: [
    IconCheckComponent,
    IconInfoComponent,
    IconLabelDirective,
    InputInlineBaseComponent,
    ReactiveFormsModule,
    TertiaryButtonComponent,
    TooltipDirective,
  ],
  template: `
    <span class="label">
      <app-icon-info
        class="icon--16px"
        appTooltip="Time period an incoming call must be answered within"
      />
      Threshold in second
    </span>
    <div class="field">
      <app-input-inline-base
        type="number"
        aria-label="Threshold in second"
        focusIfEdit
        [edit]="true"
        [width]="67"
        [allowClear]="false"
        [min]="1"
        [error]="!isValid()"
        [formControl]="threshold"
        (save)="onSave()"
      />
      <button
        app-tertiary-button
        type="button"
        appIconLabel="Save"
        [disabled]="!isValid() || !threshold.dirty"
        (click)="onSave()"
      >
        <app-icon-check />
      </button>
    </div>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      gap: 4px;
    }
    .label {
      display: flex;
      gap: 4px;
      align-items: center;
      font: var(--text-small);
      white-space: nowrap;
    }
    button:not(:disabled) {
      color: inherit;
    }
    .field {
      display: flex;
      gap: 4px;
      align-items: center;
    }
  `,
})
export class StatisticsThresholdSelectorComponent {
  /** Emits the new threshold in whole seconds. */
  readonly save = output<number>();

  /**
   * Reads the stored threshold once, when the component is created. Later changes in the store
   * don't reach the field, so they can't overwrite what the user is typing.
   */
  protected readonly threshold = new FormControl<InputText>(
    inject(SupervisorStatisticsQuery).getValue().serviceLevelThreshold,
    [Validators.required, Validators.min(1)],
  );
  /**
   * Angular updates the validity before it emits valueChanges, so `valid` already belongs to the
   * new value. Until the first change, the signal is true whatever was stored, and the check for
   * `dirty` keeps the button disabled.
   */
  protected readonly isValid = toSignal(
    this.threshold.valueChanges.pipe(map(() => this.threshold.valid)),
    { initialValue: true },
  );

  protected onSave(): void {
    if (this.threshold.valid && this.threshold.dirty) {
      // Drops a fraction, so 20.9 is emitted as 20. Because values below 1 were rejected before,
      // the result is at least 1. Number() also accepts a value that is held as text.
      this.save.emit(Math.trunc(Number(this.threshold.value)));
    }
  }
}
