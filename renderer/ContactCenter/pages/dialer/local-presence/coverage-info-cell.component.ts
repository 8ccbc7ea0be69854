/*
 * Presents one coverage score and lets the user download the matching report. The parent supplies
 * the score through an input and hears through an output when the user wants to change the
 * numbers. A download starts in beginDownload, which hands the work to a SingleRun. The report
 * then comes from the campaign or from the record list, depending on whether the score has a
 * campaign id, and a successful download ends with an analytics event.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { MatMenu, MatMenuContent, MatMenuTrigger } from '@angular/material/menu';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { SingleRun } from '@core/utils/task-queues.model';
import { CampaignsService } from '@data/campaigns/campaigns.service';
import { IconInfoComponent, IconMoreHorizontalComponent } from '@ui-kit/icons/icons.component';
import { DropdownMenuComponent } from '@ui-kit/menus/dropdown-menu.component';
import { PopupBodyDirective } from '@ui-kit/popup/popup-body.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { type CoverageView, LOW_COVERAGE_PERCENT } from './local-presence.model';
import { LocalPresenceService } from './local-presence.service';
import { PercentPipe } from './percent.pipe';

/** Shows how many area codes of a record list are covered, with the details in a dropdown. */
@Component({
  selector: 'app-coverage-info-cell',
  imports: [
    DropdownMenuComponent,
    IconInfoComponent,
    IconMoreHorizontalComponent,
    MatMenu,
    MatMenuContent,
    MatMenuTrigger,
    PercentPipe,
    PopupBodyDirective,
    TooltipDirective,
  ],
  templateUrl: './coverage-info-cell.component.html',
  styleUrl: './coverage-info-cell.component.scss',
})
export class CoverageInfoCellComponent {
  /** Null or undefined if there is no score. */
  readonly coverage = input.required<CoverageView | null | undefined>();
  /** The text that explains why there is no score. */
  readonly emptyText = input('');
  /** Whether the user may change the campaign's phone numbers. */
  readonly mayManage = input(true);
  readonly manageClicked = output();

  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly campaignsService = inject(CampaignsService);
  /**
   * Not provided automatically, so an injector above this cell must include
   * localPresenceProviders, even where only campaign reports are downloaded.
   */
  private readonly localPresenceService = inject(LocalPresenceService);

  protected readonly download = new SingleRun();
  /**
   * A text from the parent takes precedence over this general message.
   */
  protected readonly naMessage = computed(
    () =>
      this.emptyText() ||
      'Coverage score unavailable. No business numbers selected. Please choose business numbers in the General settings to enable calculation.',
  );
  /**
   * A missing score counts as 0 and is therefore low. The limit itself isn't low: 59.9 gives true,
   * 60 gives false.
   */
  protected readonly isLow = computed(
    () => (this.coverage()?.coveredPercent ?? 0) < LOW_COVERAGE_PERCENT,
  );

  protected manageNumbers(): void {
    this.manageClicked.emit();
  }

  protected async beginDownload(coverage: CoverageView): Promise<void> {
    await this.download.run(() => this.downloadReport(coverage));
  }

  private async downloadReport(coverage: CoverageView): Promise<void> {
    const { campaignId, listId, businessNumbers, campaignName } = coverage;
    try {
      // A saved campaign is identified by its id alone. Without an id, the numbers may be unsaved,
      // so they are sent along with the list.
      if (campaignId) await this.campaignsService.downloadPresenceReport(campaignId);
      else {
        await this.localPresenceService.reportLocalPresence(listId, businessNumbers, campaignName);
      }
    } catch {
      return; // The service has already shown the error.
    }
    // Reached only if the download didn't throw, because the catch block returns.
    this.analyticsService.sendEvent('Download_missed_area_codes', this.analyticsScreen.value);
  }
}
