/*
 * Shows a CSV button that starts an export of the current report and displays a loader while one
 * is running. The running state belongs to the export service, and whether there is anything to
 * export comes from the paging state or the loaded results. A click builds a request from the
 * current preferences and profile and hands it to the service.
 */
import { Component, computed, inject, input } from '@angular/core';
import type { ReportPreferences } from '@data/reports/preferences/report-preferences.model';
import { ReportsViewQuery } from '@data/reports/preferences/reports-view.query';
import type { ReportProfile } from '@data/reports/report-profile.model';
import { hasRows } from '@data/reports/report-results.model';
import { toReportRequest } from '@data/reports/requests/report-query-params.model';
import { InlineLoaderSComponent } from '@ui-kit/loaders/inline-loader.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { ReportPagingQuery } from '../../paging/report-paging.query';
import { ReportExportService } from './report-export.service';

@Component({
  selector: 'app-report-export-panel',
  imports: [InlineLoaderSComponent, TooltipDirective],
  template: `
    <button
      type="button"
      class="secondary"
      [appTooltip]="isRunning() ? 'Export in progress' : 'Export'"
      [attr.aria-busy]="isRunning()"
      [disabled]="isEmpty()"
      (click)="export()"
    >
      <span [class.hidden]="isRunning()">CSV</span>
      @if (isRunning()) {
        <app-inline-loader-s />
      }
    </button>
  `,
  styles: `
    :host {
      display: inline-flex;
    }
    button {
      position: relative;
    }
    .hidden {
      opacity: 0;
    }
    app-inline-loader-s {
      position: absolute;
    }
  `,
})
export class ExportPanelComponent {
  readonly profile = input.required<ReportProfile>();
  readonly preferences = input.required<ReportPreferences>();

  private readonly reportExportService = inject(ReportExportService);
  /**
   * Reads the state of the service directly, so nothing has to be set or cleared here when an
   * export starts or ends.
   */
  protected readonly isRunning = this.reportExportService.isRunning;
  private readonly amount = inject(ReportPagingQuery).selectSignal(
    (query) => query.getValue().amount,
  );
  private readonly hasRows = inject(ReportsViewQuery).selectSignal((query) =>
    hasRows(query.getValue().results),
  );
  protected readonly isEmpty = computed(() => {
    const amount = this.amount();
    const isAmountKnown = amount !== null;
    // A known amount decides alone: 0 disables the button even if rows are loaded. While the
    // amount is null, the loaded rows decide instead.
    return isAmountKnown ? amount === 0 : !this.hasRows();
  });

  protected export(): void {
    // The request is built on the click, so it has the latest inputs. The result isn't awaited,
    // which void makes explicit.
    void this.reportExportService.export(toReportRequest(this.preferences(), this.profile()));
  }
}
