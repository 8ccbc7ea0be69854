import { Component } from '@angular/core';

/** Lets the agent call or skip the record that the dialer offers. */
@Component({
  selector: 'app-webphone-call-campaign',
  template: '',
})
export class WebphoneCallCampaignComponent {}
