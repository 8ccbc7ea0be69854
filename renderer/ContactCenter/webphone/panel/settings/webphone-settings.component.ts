import { Component } from '@angular/core';

/** Opens the settings screen of the idle card, or a menu beside a call. */
@Component({
  selector: 'app-webphone-settings',
  template: '',
})
export class WebphoneSettingsComponent {}
