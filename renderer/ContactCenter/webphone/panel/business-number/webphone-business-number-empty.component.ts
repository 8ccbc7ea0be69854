import { Component } from '@angular/core';

/** Says that no call can be made without a business number. */
@Component({
  selector: 'app-webphone-business-number-empty',
  template: '',
})
export class WebphoneBusinessNumberEmptyComponent {}
