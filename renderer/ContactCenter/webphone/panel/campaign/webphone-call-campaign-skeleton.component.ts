import { Component } from '@angular/core';

/** Loading placeholder for the buttons and the countdown of a preview call. */
@Component({
  selector: 'app-webphone-call-campaign-skeleton',
  template: `
    <span class="button skeleton-animation__dark"></span>
    <span class="time skeleton-animation__dark"></span>
    <span class="button skeleton-animation__dark"></span>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      justify-content: space-between;
    }
    .button {
      width: 48px;
      height: 48px;
      border-radius: 50%;
    }
    .time {
      width: 80px;
      height: 24px;
    }
  `,
})
export class WebphoneCallCampaignSkeletonComponent {}
