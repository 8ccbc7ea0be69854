/*
 * Shows a placeholder for the list of campaign calls, and adds a hint with a button to the
 * campaigns page for users who may view campaigns.
 */
import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { POWER_DIALER_ROOT_PATH } from '@core/routing/power-dialer-route-tokens';
import { AutodialerAccessControlService } from '@data/access/autodialer-access-control.service';

@Component({
  selector: 'app-campaigns-calls-empty',
  template: `
    <img src="assets/images/art/no-campaign-calls.svg" alt="" width="240" height="148" />
    <h3>Outbound campaign calls will be available here</h3>
    @if (mayViewCampaigns) {
      <p>Check if you have any running campaigns</p>
      <button type="button" class="secondary" (click)="openCampaigns()">Go to Campaigns</button>
    }
  `,
  styleUrl: './empty-calls.scss',
})
export class CampaignsCallsEmptyComponent {
  private readonly router = inject(Router);
  private readonly powerDialerPath = inject(POWER_DIALER_ROOT_PATH);
  /**
   * Evaluated once at creation, so a later change of access doesn't show or hide the button here.
   */
  protected readonly mayViewCampaigns = inject(AutodialerAccessControlService).mayViewCampaigns();

  protected openCampaigns(): void {
    // The leading slash makes the route absolute, so it doesn't depend on the current page.
    void this.router.navigate(['/', this.powerDialerPath]);
  }
}
