import { Component } from '@angular/core';

/** Stands where the buttons of a preview will be. */
@Component({
  selector: 'app-webphone-call-campaign-skeleton',
  template: '',
})
export class WebphoneCallCampaignSkeletonComponent {}
