/*
 * Switches a tile between two views: the service level with its period selector, and the form for
 * the time limit. The button toggles the view, and saving the form returns to the level. The child
 * components only emit what the user chose, and this component passes it to the statistics
 * service. The level itself is read from the statistics store, so a new figure arrives through the
 * store and not as a result of the save calls.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { SupervisorStatisticsQuery } from '@data/statistics/supervisor-statistics.query';
import { SupervisorStatisticsService } from '@data/statistics/supervisor-statistics.service';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { TertiaryButtonComponent } from '@ui-kit/buttons/tertiary-button.component';
import { IconSettingsComponent } from '@ui-kit/icons/icons.component';
import { ServiceLevelSelectorComponent } from './service-level-selector.component';
import { formatLevel } from './statistics-format.model';
import { StatisticsThresholdSelectorComponent } from './statistics-threshold-selector.component';

/**
 * Shows the service level, which is the percentage of calls that were answered in time. Supervisors
 * can change the period and the time limit.
 */
@Component({
  selector: 'app-statistics-service-level',
  imports: [
    IconLabelDirective,
    IconSettingsComponent,
    ServiceLevelSelectorComponent,
    StatisticsThresholdSelectorComponent,
    TertiaryButtonComponent,
  ],
  template: `
    @if (isThresholdShown()) {
      <app-statistics-threshold-selector (save)="saveThreshold($event)" />
    } @else {
      <div class="level">
        <div class="header"></div>
        @if (level(); as level) {
          <div class="value" animate.enter="fade-in">{{ level }}%</div>
        } @else {
          <div class="value"><span class="skeleton-animation__dark"></span></div>
        }
        <div class="label">Service Level</div>
      </div>
      <app-service-level-selector
        (intervalSelected)="supervisorStatisticsService.saveStatisticsPeriod($event.value)"
      />
    }
    <button
      app-tertiary-button
      type="button"
      theme="dark"
      appIconLabel="Threshold setting"
      matTooltipPosition="left"
      [isActive]="isThresholdShown()"
      [attr.aria-pressed]="isThresholdShown()"
      (click)="isThresholdShown.set(!isThresholdShown())"
    >
      <app-icon-settings />
    </button>
  `,
  styleUrls: ['./statistics-tile.scss', './statistics-service-level.component.scss'],
  host: { class: 'dark' },
})
export class StatisticsServiceLevelComponent {
  protected readonly supervisorStatisticsService = inject(SupervisorStatisticsService);

  protected readonly isThresholdShown = signal(false);
  private readonly statistics = inject(SupervisorStatisticsQuery).selectSignal((statistics) =>
    statistics.getValue(),
  );
  /**
   * Null makes the template show the skeleton, so the old level is hidden during loading. The
   * level is formatted here because the template tests it for truthiness: 0 becomes the string
   * "0", which is shown, while the number 0 would leave the skeleton in place.
   */
  protected readonly level = computed(() => {
    const { loading, serviceLevel } = this.statistics();
    return loading || serviceLevel === undefined ? null : formatLevel(serviceLevel);
  });

  protected saveThreshold(seconds: number): void {
    // Closes the form at once, without waiting for the save. This destroys the form component, so
    // the next opening creates a new one that reads the threshold from the store again.
    this.isThresholdShown.set(false);
    this.supervisorStatisticsService.saveThresholdInSeconds(seconds);
  }
}
