/*
 * Renders one weekday's row of business hours and reports each edit as a complete new
 * `BusinessDay`. The controls read from the `day` input and the row keeps no copy of its own, so
 * the parent has to pass the emitted day back in for the change to last. The checkbox and the
 * switch emit through `update`, while both time fields go through `changeTimeValue`, which may
 * correct the entered time first.
 */
import { booleanAttribute, Component, computed, input, output } from '@angular/core';
import { FormsModule, type NgModel } from '@angular/forms';
import { MatCheckbox } from '@angular/material/checkbox';
import { MatSlideToggle } from '@angular/material/slide-toggle';
import { type BusinessDay, WeekDay } from '@data/campaigns/campaign.model';
import { TimeInputComponent } from '@ui-kit/date-time/fields/time-input.component';
import { changeBusinessTime } from './schedule.model';

/**
 * `dayOfWeek` is used as an index into this list, so the key order of `WeekDay` decides which name
 * a row shows.
 */
const dayNames = Object.keys(WeekDay);

@Component({
  selector: 'app-campaign-editor-step-general-bd',
  imports: [FormsModule, MatCheckbox, MatSlideToggle, TimeInputComponent],
  template: `
    <mat-checkbox
      [checked]="day().isEnabled"
      [disabled]="disabled()"
      (change)="update({ isEnabled: $event.checked })"
      >{{ name() }}</mat-checkbox
    >
    <app-time-input
      #start="ngModel"
      [ngModel]="day().start"
      [disabled]="isTimeDisabled()"
      (ngModelChange)="changeTimeValue('start', $event, start)"
    />
    –
    <app-time-input
      #end="ngModel"
      [ngModel]="day().end"
      [disabled]="isTimeDisabled()"
      (ngModelChange)="changeTimeValue('end', $event, end)"
    />
    <mat-slide-toggle
      [checked]="day().isFullDay"
      [disabled]="disabled() || !day().isEnabled"
      (change)="update({ isFullDay: $event.checked })"
      >Full day</mat-slide-toggle
    >
  `,
  styleUrl: './campaign-editor-step-general-bd.component.scss',
  host: { role: 'group', '[attr.aria-label]': 'name()' },
})
export class CampaignEditorStepGeneralBdComponent {
  readonly day = input.required<BusinessDay>();
  readonly dayOfWeek = input.required<number>();
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly dayChange = output<BusinessDay>();

  protected readonly name = computed(() => dayNames[this.dayOfWeek()]);
  protected readonly isTimeDisabled = computed(
    () => this.disabled() || !this.day().isEnabled || this.day().isFullDay,
  );

  /**
   * Copies the day and replaces only the changed properties. Switching to a full day therefore
   * emits the old start and end too, and they are still there when the switch is turned off.
   */
  protected update(change: Partial<BusinessDay>): void {
    this.dayChange.emit({ ...this.day(), ...change });
  }

  protected changeTimeValue(
    field: 'start' | 'end',
    enteredTime: string,
    { control }: NgModel,
  ): void {
    const changedDay = changeBusinessTime(this.day(), field, enteredTime);
    const allowedTime = changedDay[field];
    // If the corrected time equals the old value, Angular sees no change and would leave the wrong
    // time in the field.
    const isCorrected = allowedTime !== enteredTime;
    if (isCorrected) {
      // Writes the corrected time into the field. With `emitViewToModelChange: false`,
      // `ngModelChange` doesn't fire again, so this method isn't called a second time for its own
      // correction.
      control.setValue(allowedTime, { emitViewToModelChange: false });
    }
    this.dayChange.emit(changedDay);
  }
}
