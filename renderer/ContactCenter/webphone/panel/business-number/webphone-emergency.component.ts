import { Component } from '@angular/core';

/** Says that calls wait for the emergency address. */
@Component({
  selector: 'app-webphone-emergency',
  template: '',
})
export class WebphoneEmergencyComponent {}
