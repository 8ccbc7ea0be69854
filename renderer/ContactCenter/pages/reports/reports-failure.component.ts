/*
 * Shows a loading state or a retry prompt until report profiles exist, then hands over to the
 * router. Retrying reloads the profiles through the query, whose loading flag switches the view.
 * Once the query holds a profile, the effect navigates to the current URL again so that the routes
 * are evaluated anew.
 */
import { Component, effect, inject } from '@angular/core';
import { Router } from '@angular/router';
import { ReportProfilesQuery } from '@data/reports/profiles/report-profiles.query';
import { LoadFailureComponent } from '@ui-kit/empty-results/load-failure.component';
import { SoftphonePageComponent } from '@widgets/softphone-page/softphone-page.component';
import { ReportLoadingComponent } from './widget/report-loading.component';

/** Stands for every report while it is not known which ones there are. */
@Component({
  selector: 'app-reports-failure',
  imports: [LoadFailureComponent, ReportLoadingComponent, SoftphonePageComponent],
  template: `
    <app-softphone-page screen="Reports">
      @if (isLoading()) {
        <app-report-loading />
      } @else {
        <app-load-failure (retry)="reportProfilesQuery.reload()" />
      }
    </app-softphone-page>
  `,
  styles: `
    :host {
      display: block;
      height: 100%;
    }
    app-load-failure,
    app-report-loading {
      flex: 1;
      border-radius: var(--radius-l);
      background: var(--surface);
    }
  `,
})
export class ReportsFailureComponent {
  protected readonly reportProfilesQuery = inject(ReportProfilesQuery);
  private readonly router = inject(Router);
  protected readonly isLoading = this.reportProfilesQuery.selectSignal(
    (query) => query.getValue().loading,
  );
  /**
   * Looks at the number of profiles and not at the loading flag, since a load can also end without
   * any. In that case the retry prompt stays.
   */
  private readonly isLoaded = this.reportProfilesQuery.selectSignal(
    (query) => query.getCount() > 0,
  );

  constructor() {
    // Now the routes lead to the report.
    effect(() => {
      if (!this.isLoaded()) return;
      // The URL is the same as before, and by default the router ignores such a navigation. The
      // reload option makes it run.
      void this.router.navigateByUrl(this.router.url, { onSameUrlNavigation: 'reload' });
    });
  }
}
