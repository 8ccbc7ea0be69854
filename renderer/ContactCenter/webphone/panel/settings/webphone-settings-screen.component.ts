import { Component } from '@angular/core';

/** Ring, microphone and speaker, with a call to try them. */
@Component({
  selector: 'app-webphone-settings-screen',
  template: '',
})
export class WebphoneSettingsScreenComponent {}
