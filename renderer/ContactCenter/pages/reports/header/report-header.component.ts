import { booleanAttribute, Component, input, output } from '@angular/core';
import type { IsoText } from '@core/utils/iso-text.model';
import type { ReportPreferences } from '@data/reports/preferences/report-preferences.model';
import type { ReportProfile } from '@data/reports/report-profile.model';
import { NavigationPaneComponent } from '../navigation/navigation-pane.component';

/** The tabs of the reports, and everything that changes the view of the active one. */
@Component({
  selector: 'app-report-header',
  imports: [NavigationPaneComponent],
  template: `
    <app-navigation-pane
      isRefreshButtonShown
      [activeReportId]="activeReportId()"
      [reportProfiles]="reportProfiles()"
      [lastUpdate]="lastUpdate()"
      (refreshReport)="refreshReport.emit()"
    />
  `,
})
export class ReportHeaderComponent {
  readonly activeReportId = input.required<string>();
  readonly reportProfiles = input.required<readonly ReportProfile[]>();
  readonly preferences = input.required<ReportPreferences>();
  /** When the shown data was requested. */
  readonly lastUpdate = input<IsoText | null>(null);
  /** Whether the latest answer had no rows. False until it comes. */
  readonly isReportEmpty = input(false, { transform: booleanAttribute });
  /** The whole record, with the changed fields replaced. */
  readonly preferencesChanged = output<ReportPreferences>();
  readonly refreshReport = output();
}
