import {
  booleanAttribute,
  Component,
  computed,
  input,
  linkedSignal,
  output,
  untracked,
} from '@angular/core';
import { FormsModule } from '@angular/forms';
import { MatMenu, MatMenuContent, MatMenuTrigger } from '@angular/material/menu';
import { MatRadioButton, MatRadioGroup } from '@angular/material/radio';
import { MatSlideToggle } from '@angular/material/slide-toggle';
import { deepEqual } from '@core/utils/object-utils.model';
import type { DispositionAssignment } from '@data/dispositions/disposition.model';
import { PeriodUnitInputComponent } from '@ui-kit/date-time/period/period-unit-input.component';
import { IconCancelComponent } from '@ui-kit/icons/icons.component';
import { PopupBodyDirective } from '@ui-kit/popup/popup-body.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { IconCallbackComponent } from '../../../icons/dialer-icons.component';
import { retryPeriodLimits } from '../dialing-fields.model';
import {
  type AssignmentForm,
  attemptLimits,
  normalizeForm,
  type RetryDefaults,
  toAssignment,
  toAssignmentForm,
} from './assignment-form.model';

/**
 * Shows whether the campaign calls people back after a given outcome, with a menu to change that.
 */
@Component({
  selector: 'app-disposition-assignment',
  imports: [
    FormsModule,
    IconCallbackComponent,
    IconCancelComponent,
    MatMenu,
    MatMenuContent,
    MatMenuTrigger,
    MatRadioButton,
    MatRadioGroup,
    MatSlideToggle,
    PeriodUnitInputComponent,
    PopupBodyDirective,
    TooltipDirective,
  ],
  templateUrl: './disposition-assignment.component.html',
  styleUrl: './disposition-assignment.component.scss',
})
export class DispositionAssignmentComponent {
  readonly assignment = input.required<DispositionAssignment>();
  readonly defaults = input.required<RetryDefaults>();
  /**
   * Whether the menu has a field for the number of attempts. For agent dispositions, the campaign's
   * setting always applies.
   */
  readonly canSetMaxAttempts = input(false, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly assignmentUpdated = output<DispositionAssignment>();

  protected readonly attemptLimits = attemptLimits;
  protected readonly retryPeriodLimits = retryPeriodLimits;

  protected readonly isFinal = computed(() => this.assignment().resultCode === 'Final');
  protected readonly label = computed(() => (this.isFinal() ? 'Final' : 'Retry'));

  /**
   * The form for the stored assignment. Only new values in the assignment update this form. A
   * reload or a new default of the campaign must not reset what the user has entered.
   */
  private readonly initialForm = computed(
    () => {
      const assignment = this.assignment();
      return untracked(() =>
        toAssignmentForm(assignment, this.defaults(), this.canSetMaxAttempts()),
      );
    },
    { equal: deepEqual },
  );
  /** The values in the menu. The user can close and reopen the menu without losing them. */
  protected readonly form = linkedSignal(() => this.initialForm());
  protected readonly mayApply = computed(() => {
    const { maxAttempts } = this.form();
    const { min, max } = attemptLimits;
    const isValid = maxAttempts === null || (min <= maxAttempts && maxAttempts <= max);
    return isValid && !deepEqual(this.form(), this.initialForm());
  });

  /** Changes the form and repositions the menu, because the menu's size depends on the form. */
  protected choose(change: Partial<AssignmentForm>, trigger: MatMenuTrigger): void {
    this.change(change);
    this.normalize();
    setTimeout(() => trigger.updatePosition());
  }

  protected change(change: Partial<AssignmentForm>): void {
    this.form.update((form) => ({ ...form, ...change }));
  }

  protected normalize(): void {
    this.form.update((form) => normalizeForm(form, this.defaults(), this.canSetMaxAttempts()));
  }

  protected onActionApply(trigger: MatMenuTrigger): void {
    this.assignmentUpdated.emit(toAssignment(this.form()));
    trigger.closeMenu();
  }

  protected onActionCancel(trigger: MatMenuTrigger): void {
    this.form.set(this.initialForm());
    trigger.closeMenu();
  }
}
