import { inject } from '@angular/core';
import { Router } from '@angular/router';
import type { OnboardingState } from '@core/config/config-document.model';
import { toLoggedError } from '@core/http/logged-error.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { OperationStatusCode } from '@core/utils/operation-status.model';
import { SingleRun } from '@core/utils/task-queues.model';
import { OnboardingService } from '@data/user-details/onboarding.service';
import type { UserUpdateAnswer } from '@data/user-details/user-details.model';

type Step = { state: OnboardingState; next: string; complete?: () => void };

/** Saves an onboarding step and opens the next page, or stays on the step if saving fails. */
export class StepProgress {
  private readonly onboardingService = inject(OnboardingService);
  private readonly router = inject(Router);
  private readonly toastNotificationsService = inject(ToastNotificationsService);
  private readonly step: Step;
  private readonly saving = new SingleRun();
  readonly isSaving = this.saving.isRunning;

  constructor(step: Step) {
    this.step = step;
  }

  /**
   * Saves the step and opens the next page. If saving fails, shows a toast, unless `handleError`
   * returns true because it has already shown the error.
   */
  async save(
    sendChanges: () => Promise<UserUpdateAnswer>,
    handleError?: (error: unknown) => boolean,
  ): Promise<void> {
    const sendOrThrow = async () => {
      const { status, errors } = await sendChanges();
      const hasFailed = status === OperationStatusCode.UPDATE_FAILED || !!errors?.length;
      if (hasFailed) throw new Error('The service has saved nothing');
    };
    await this.saveAndContinue(sendOrThrow, handleError);
  }

  /** Marks the step as done and opens the next page, without saving what the user has entered. */
  async skip(): Promise<void> {
    await this.saveAndContinue(async () => undefined);
  }

  private async saveAndContinue(
    sendChanges: () => Promise<void>,
    handleError?: (error: unknown) => boolean,
  ): Promise<void> {
    await this.saving.run(async () => {
      try {
        await sendChanges();
        await this.onboardingService.updateOnboardingState(this.step.state);
        this.step.complete?.();
        await this.router.navigateByUrl(this.step.next);
      } catch (error) {
        const isHandled = handleError?.(error);
        if (isHandled) return;
        console.error('[StepProgress.saveAndContinue]:', toLoggedError(error));
        this.toastNotificationsService.openDefaultError();
      }
    });
  }
}
