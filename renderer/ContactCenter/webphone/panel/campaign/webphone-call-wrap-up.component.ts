import { Component } from '@angular/core';

/** Ends the wrap-up. */
@Component({
  selector: 'app-webphone-call-wrap-up',
  template: '',
})
export class WebphoneCallWrapUpComponent {}
