/*
 * Lets users replace their own password and deals with the case where the outcome of the request
 * is unknown. Field errors and the form-wide comparison of both passwords are turned into signals
 * for the template. A valid submission runs through `saving` to the backend. Success closes the
 * dialog and any open warning, while a failure is sorted into a wrong old password, a definite
 * refusal or an unconfirmed change. The last case is remembered, because it changes what a later
 * 403 response means.
 */
import type { OverlayRef } from '@angular/cdk/overlay';
import { HttpErrorResponse } from '@angular/common/http';
import { Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NonNullableFormBuilder, ReactiveFormsModule, Validators } from '@angular/forms';
import { SessionEndedError } from '@core/auth/session-ended.model';
import { BaseErrorHandler } from '@core/http/base-error-handler';
import { toLoggedError } from '@core/http/logged-error.model';
import { isRefusal } from '@core/http/lost-answer.model';
import { isSuccess } from '@core/utils/operation-status.model';
import { SingleRun } from '@core/utils/task-queues.model';
import { UserDetailsService } from '@data/user-details/user-details.service';
import { PasswordInputComponent } from '@ui-kit/inputs/password-input.component';
import { InlineLoaderMediumComponent } from '@ui-kit/loaders/inline-loader.component';
import {
  differentPasswordsValidator,
  firstPasswordError,
  PASSWORD_HINT,
  passwordValidator,
} from '../validation/password.model';
import { ModalWrapperComponent } from './modal-wrapper.component';
import { UnconfirmedPasswordWarning } from './unconfirmed-password-warning';

/** The dialog where users change their own password. */
@Component({
  selector: 'app-change-password-modal',
  imports: [
    InlineLoaderMediumComponent,
    ModalWrapperComponent,
    PasswordInputComponent,
    ReactiveFormsModule,
  ],
  template: `
    <app-modal-wrapper header="Change password" (closed)="close()">
      <form autocomplete="off" [formGroup]="form" (ngSubmit)="submit()">
        <app-password-input
          formControlName="old_password"
          label="Current password"
          [readonly]="saving.isRunning()"
          [error]="errors().old"
        />
        <app-password-input
          formControlName="new_password"
          label="New password"
          [bottomInfo]="hint"
          [readonly]="saving.isRunning()"
          [error]="errors().new"
        />
        <footer>
          <button type="button" class="secondary" (click)="close()">Cancel</button>
          <button class="primary" [disabled]="isInvalid() || saving.isRunning()">
            @if (saving.isRunning()) {
              <app-inline-loader-m />
            } @else {
              Change
            }
          </button>
        </footer>
      </form>
    </app-modal-wrapper>
  `,
  styleUrl: './password-modal.component.scss',
})
export class ChangePasswordModalComponent extends BaseErrorHandler {
  readonly overlayRef = input.required<OverlayRef>();

  private readonly unconfirmedPasswordWarning = inject(UnconfirmedPasswordWarning);
  private readonly userDetailsService = inject(UserDetailsService);

  protected readonly hint = PASSWORD_HINT;
  /**
   * Errors of a single password are stored on its control, but the result of comparing the two is
   * stored on the group. `errors` therefore has to read both places.
   */
  protected readonly form = inject(NonNullableFormBuilder).group(
    { old_password: ['', Validators.required], new_password: ['', passwordValidator] },
    { validators: differentPasswordsValidator },
  );
  /** Computed signals that read the form must call this to be recomputed after changes. */
  private readonly recomputeOnChanges = toSignal(this.form.events);
  protected readonly saving = new SingleRun();
  /** Whether an earlier attempt got no response. If so, the new password may already be active. */
  private mayNewPasswordBeActive = false;
  /**
   * `form.invalid` is a plain property, so without the call below this signal would keep its first
   * value.
   */
  protected readonly isInvalid = computed(() => {
    this.recomputeOnChanges();
    return this.form.invalid;
  });
  /**
   * Errors appear only after the user has edited something. For the new password, the form-wide
   * error takes precedence over the control's own errors. The `required` error is passed on under
   * the key `empty`.
   */
  protected readonly errors = computed(() => {
    this.recomputeOnChanges();
    const { old_password: old, new_password: replacement } = this.form.controls;
    const oldErrors = old.hasError('required') ? { empty: true } : old.errors;
    return {
      old: old.dirty ? firstPasswordError(oldErrors) : null,
      new:
        (this.form.dirty && firstPasswordError(this.form.errors)) ||
        (replacement.dirty ? firstPasswordError(replacement.errors) : null),
    };
  });

  protected close(): void {
    this.overlayRef().dispose();
  }

  protected async submit(): Promise<void> {
    if (!this.form.invalid) await this.saving.run(() => this.changePassword());
  }

  private async changePassword(): Promise<void> {
    try {
      const answer = await this.userDetailsService.updatePassword(this.form.getRawValue());
      // An answer can arrive without an exception and still report a failure. The dialog then
      // stays open, and the password isn't treated as possibly changed.
      if (!isSuccess(answer.status)) return this.handleErrorResponse(answer);
      // The password is now known, so a warning left by an earlier attempt no longer applies.
      this.unconfirmedPasswordWarning.close();
      this.toast.openSuccess('Your password was successfully changed');
      this.close();
    } catch (error) {
      this.showFailure(error);
    }
  }

  /**
   * A 403 on the first attempt marks the old password as wrong. If the first attempt gets no
   * response and the second gets a 403, the old password may be rejected because the first one
   * succeeded, so the warning is opened again instead.
   */
  private showFailure(error: unknown): void {
    const isOldPasswordRejected = error instanceof HttpErrorResponse && error.status === 403;
    const isOldPasswordWrong = isOldPasswordRejected && !this.mayNewPasswordBeActive;
    if (isOldPasswordWrong) {
      // This error makes the form invalid and disables the button. Editing the old password reruns
      // its validators, which removes the error.
      this.form.controls.old_password.setErrors({ wrong: true });
      return;
    }
    console.error('[ChangePasswordModalComponent.submit]:', toLoggedError(error));
    // The old password may have been rejected because an earlier attempt, which got no response,
    // has already changed it.
    const isPasswordUnchanged =
      !isOldPasswordRejected && (isRefusal(error) || error instanceof SessionEndedError);
    if (isPasswordUnchanged) {
      this.handleErrorResponse(error);
      return;
    }
    // Must be set before the user can retry, since the next 403 is interpreted by this flag.
    this.mayNewPasswordBeActive = true;
    this.unconfirmedPasswordWarning.open();
  }
}
