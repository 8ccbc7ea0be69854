import { Component } from '@angular/core';

/** Shows and changes the number that calls go out from. */
@Component({
  selector: 'app-webphone-business-number',
  template: '',
})
export class WebphoneBusinessNumberComponent {}
