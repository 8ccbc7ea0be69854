/*
 * Explains an empty campaign report with fixed texts and offers one action, which leads to the
 * campaigns page.
 */
import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { PowerDialerRouteTokens } from '@core/routing/power-dialer-route-tokens';
import { RoutePaths } from '@core/routing/route-paths.model';
import { EmptyResultsComponent } from '@ui-kit/empty-results/empty-results.component';

/** Shown instead of a campaign report if the company has no campaigns. */
@Component({
  selector: 'app-unavailable-column-pane',
  imports: [EmptyResultsComponent],
  template: `
    <app-empty-results
      showAction
      customTitle="Get started with your first Campaign!"
      customDescription="You haven't launched any campaigns yet. Start by creating and launching your first campaign to find its statistics in this report."
      customActionLabel="Manage campaigns"
      (actionApplied)="openCampaigns()"
    />
  `,
})
export class UnavailableSourcePaneComponent {
  private readonly router = inject(Router);

  protected openCampaigns(): void {
    // The leading slash makes the path absolute, so it works from whichever route the pane is
    // shown in. Nothing here depends on the outcome of the navigation, so its promise is discarded
    // with void.
    void this.router.navigate(['/', RoutePaths.powerDialer, PowerDialerRouteTokens.campaigns]);
  }
}
