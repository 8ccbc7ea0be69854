/*
 * Sets a new password for the member whose GUID the opener passes in, without asking for the old
 * one. The control's validation state is mirrored in a signal that drives the error text and the
 * button. Submitting a valid password runs one request through `saving`, then confirms it with the
 * member's name and closes the dialog. On failure the dialog stays open with the entered password.
 */
import type { OverlayRef } from '@angular/cdk/overlay';
import { HttpErrorResponse } from '@angular/common/http';
import { Component, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NonNullableFormBuilder, ReactiveFormsModule } from '@angular/forms';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { SingleRun } from '@core/utils/task-queues.model';
import { getFullUserName } from '@data/users/user-rules.model';
import { UsersQuery } from '@data/users/users.query';
import { UsersService } from '@data/users/users.service';
import { PasswordInputComponent } from '@ui-kit/inputs/password-input.component';
import { InlineLoaderMediumComponent } from '@ui-kit/loaders/inline-loader.component';
import { map } from 'rxjs';
import { firstPasswordError, PASSWORD_HINT, passwordValidator } from '../validation/password.model';
import { ModalWrapperComponent } from './modal-wrapper.component';

/** The dialog where a manager sets a new password for another member. */
@Component({
  selector: 'app-replace-password-modal',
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
          label="New password"
          [bottomInfo]="hint"
          formControlName="newPassword"
          [readonly]="saving.isRunning()"
          [error]="newPassword.dirty ? firstPasswordError(errors()) : null"
        />
        <footer>
          <button type="button" class="secondary" (click)="close()">Cancel</button>
          <button class="primary" [disabled]="!!errors() || saving.isRunning()">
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
  styles: `
    :host {
      --modal-max-height: 364px;

      @media (max-width: 1600px) {
        --modal-max-height: 330px;
      }
    }
  `,
})
export class ReplacePasswordModalComponent {
  readonly overlayRef = input.required<OverlayRef>();
  readonly userGuid = input.required<string>();

  private readonly toastNotificationsService = inject(ToastNotificationsService);
  private readonly usersQuery = inject(UsersQuery);
  private readonly usersService = inject(UsersService);

  protected readonly hint = PASSWORD_HINT;
  /**
   * Templates can only reach members of the class, so the imported function is exposed here.
   */
  protected readonly firstPasswordError = firstPasswordError;
  protected readonly form = inject(NonNullableFormBuilder).group({
    newPassword: ['', passwordValidator],
  });
  protected readonly newPassword = this.form.controls.newPassword;
  /**
   * `errors` of a control isn't a signal, so it is read again after each status change. The
   * initial value is needed because `statusChanges` doesn't emit on subscription. Without it, the
   * signal would start as undefined, and the button would be enabled before the validator's first
   * result was taken into account.
   */
  protected readonly errors = toSignal(
    this.newPassword.statusChanges.pipe(map(() => this.newPassword.errors)),
    { initialValue: this.newPassword.errors },
  );
  /**
   * The template reads `isRunning()` to lock the input, disable the button and show the loader
   * during the request.
   */
  protected readonly saving = new SingleRun();

  protected close(): void {
    this.overlayRef().dispose();
  }

  protected async submit(): Promise<void> {
    // Checks the control directly instead of relying on the disabled button.
    if (!this.newPassword.invalid) await this.saving.run(() => this.replacePassword());
  }

  private async replacePassword(): Promise<void> {
    try {
      await this.usersService.replacePassword(this.userGuid(), this.newPassword.value);
      // The response isn't used for the message. The name comes from the users store, looked up by
      // the same GUID.
      const name = getFullUserName(this.usersQuery.getEntity(this.userGuid()));
      this.toastNotificationsService.openSuccess(`Password for user ${name} has been updated`);
      // Reached only if the request succeeded, since a rejection jumps to the catch block.
      this.close();
    } catch (alreadyShownError) {
      // `UsersService` has shown the error, but its text for a 403 response is too general.
      const needsExactText =
        alreadyShownError instanceof HttpErrorResponse && alreadyShownError.status === 403;
      // Other errors need no further message here. For example, a 500 response adds nothing, while
      // a 403 adds the more exact text.
      if (needsExactText) {
        this.toastNotificationsService.openError('Changing password is not allowed');
      }
    }
  }
}
