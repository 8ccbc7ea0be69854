import { Component } from '@angular/core';

/** Says why the softphone does not work, above the calls or in place of the idle card. */
@Component({
  selector: 'app-webphone-error',
  template: '',
})
export class WebphoneErrorComponent {}
