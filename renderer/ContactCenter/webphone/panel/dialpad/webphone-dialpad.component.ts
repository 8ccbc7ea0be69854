import { Component } from '@angular/core';

/** The dial pad, or the bar that opens it. */
@Component({
  selector: 'app-webphone-dialpad',
  template: '',
})
export class WebphoneDialpadComponent {}
