/*
 * Lets the user confirm a preselected time zone, choose another one, or skip the step. The list of
 * zones comes from the config, while the selection is a local signal that is sent only on
 * confirming. `StepProgress` then saves the step and opens the emergency step.
 */
import { Component, computed, inject, linkedSignal } from '@angular/core';
import { MatMenuTrigger } from '@angular/material/menu';
import { OnboardingState } from '@core/config/config-document.model';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { OnboardingService } from '@data/user-details/onboarding.service';
import { IconChevronDownComponent, IconCloseComponent } from '@ui-kit/icons/icons.component';
import { ChoiceMenuComponent } from '@ui-kit/menus/choice-menu.component';
import { OnboardingAnalyticsService } from '../onboarding-analytics.service';
import { emergencyStepPath } from '../onboarding-paths.model';
import { StepProgress } from './step-progress';

/** Asks for the user's time zone. The computer's time zone is preselected. */
@Component({
  selector: 'app-timezone-step',
  imports: [ChoiceMenuComponent, IconChevronDownComponent, IconCloseComponent, MatMenuTrigger],
  templateUrl: './timezone-step.component.html',
  styleUrls: ['./step.scss', './timezone-step.component.scss'],
})
export class TimezoneStepComponent {
  private readonly onboardingService = inject(OnboardingService);
  protected readonly analytics = inject(OnboardingAnalyticsService);
  protected readonly step = new StepProgress({
    state: OnboardingState.Step1Done,
    next: emergencyStepPath,
  });

  private readonly config = inject(ConfigStateQuery).selectSignal((config) => config.getValue());
  /**
   * Converts the zones to the `id` and `label` shape used here. A config without zones gives an
   * empty list.
   */
  protected readonly zones = computed(() =>
    (this.config().timeZones ?? []).map(({ Id, Name }) => ({ id: Id, label: Name })),
  );
  private readonly profileZoneId = computed(() => this.config().profile?.timezone_id ?? '');
  /**
   * A linked signal can be overwritten by the user's choice, yet has a computed start value. The
   * profile's zone is read only if the browser reports none, and the last resort is an empty
   * string.
   */
  protected readonly zoneId = linkedSignal(
    () => new Intl.DateTimeFormat().resolvedOptions().timeZone || this.profileZoneId(),
  );
  /** The name of the selected time zone, or its id if the time zone isn't in the list. */
  protected readonly zoneName = computed(
    () => this.zones().find(({ id }) => id === this.zoneId())?.label ?? this.zoneId(),
  );

  protected async confirm(): Promise<void> {
    this.analytics.sendEvent('Onb_Time_Zone_Confirm');
    // Takes the selected id before saving starts, so a later change of the selection doesn't alter
    // the request.
    const body = { timezone_id: this.zoneId() };
    await this.step.save(() => this.onboardingService.updateTimezone(body));
  }

  protected async skip(): Promise<void> {
    this.analytics.sendEvent('Onb_Time_Zone_Later');
    // Marks the step as done without sending the preselected zone.
    await this.step.skip();
  }
}
