/*
 * Lets the user confirm or skip an emergency address as the last onboarding step. The editor
 * component reports whether the address is complete, and `StepProgress` saves it, marks the step
 * as done and navigates. An address that the provider refuses blocks confirming until the user
 * changes it.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { OnboardingState } from '@core/config/config-document.model';
import { RoutePaths } from '@core/routing/route-paths.model';
import type { OperationAnswer } from '@core/utils/operation-status.model';
import { AddressEditorService } from '@data/user-details/address/address-editor.service';
import { EmergencyAddressEditorComponent } from '@data/user-details/address/emergency-address-editor.component';
import { OnboardingService } from '@data/user-details/onboarding.service';
import { toEmergencyAddressSettings } from '@data/user-details/address/emergency-address.model';
import { OnboardingAnalyticsService } from '../onboarding-analytics.service';
import { StepProgress } from './step-progress';

/**
 * For an HTTP error, `error.error` is the response body. It can be null or lack `errors`, and the
 * result is then false.
 */
const isProviderError = (error: unknown): boolean => {
  const answer: Partial<OperationAnswer> | null =
    error instanceof HttpErrorResponse ? error.error : null;
  return !!answer?.errors?.some(({ error_code }) => error_code === 'AddressProviderError');
};

@Component({
  selector: 'app-emergency-step',
  imports: [EmergencyAddressEditorComponent, ReactiveFormsModule],
  templateUrl: './emergency-step.component.html',
  styleUrl: './step.scss',
  providers: [AddressEditorService],
})
export class EmergencyStepComponent {
  private readonly onboardingService = inject(OnboardingService);
  private readonly analytics = inject(OnboardingAnalyticsService);
  private readonly editor = viewChild.required(EmergencyAddressEditorComponent);
  /**
   * Must be created in a field initializer or constructor, because `StepProgress` calls `inject`
   * itself. `complete` runs after the state is saved and before the navigation.
   */
  protected readonly step = new StepProgress({
    state: OnboardingState.Step2Done,
    next: `/${RoutePaths.supervisorWorkplace}`, // The route redirects agents to their own page
    complete: () => this.onboardingService.handleOnboardingComplete(),
  });

  protected readonly address = new FormControl(toEmergencyAddressSettings(null, false), {
    nonNullable: true,
  });
  /** True until the editor reports that the address is complete. */
  protected readonly hasErrors = signal(true);
  /**
   * True after the provider has refused the current address.
   */
  protected readonly isRefused = signal(false);
  protected readonly mayConfirm = computed(() => !this.hasErrors() && !this.isRefused());

  constructor() {
    // Any edit makes the refusal outdated, so the user may confirm again.
    this.address.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => this.isRefused.set(false));
  }

  protected async confirm(): Promise<void> {
    // Checks the editor again at the moment of the click, before anything is recorded or sent.
    if (!this.editor().isAddressValid()) return;
    this.analytics.sendEvent('Onb_Emergency_Confirm');
    // A provider error is handled here and shows no toast. Other errors, including a failure
    // reported in a successful response, make `StepProgress` show the default toast.
    await this.step.save(
      () => this.onboardingService.updateEmergencyAddress(this.address.value),
      (error) => this.handleProviderError(error),
    );
  }

  protected async skip(): Promise<void> {
    this.analytics.sendEvent('Onb_Emergency_Later');
    await this.step.skip();
  }

  /**
   * If the address provider has refused the address, marks the address as refused and returns true.
   * Returns false for all other errors.
   */
  private handleProviderError(error: unknown): boolean {
    if (!isProviderError(error)) return false;
    this.isRefused.set(true);
    this.analytics.sendEvent('Onb_Emergency_ProviderError');
    return true;
  }
}
