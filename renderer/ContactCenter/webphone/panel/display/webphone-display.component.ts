import { Component, input } from '@angular/core';

/** What a large card shows above its buttons. */
@Component({
  selector: 'app-webphone-display',
  template: '',
})
export class WebphoneDisplayComponent {
  /** The card has reached its height. */
  readonly isAnimationDone = input(false);
}
