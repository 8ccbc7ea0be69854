import { booleanAttribute, Component, input } from '@angular/core';

/**
 * Round button for starting, answering, transferring or ending a call. The icon is passed in as
 * content.
 */
@Component({
  selector: 'button[app-call-button]',
  template: `<span class="icon"><ng-content /></span>`,
  styleUrl: './call-button.component.scss',
  host: {
    type: 'button',
    '[class]': `kind() + ' size__' + size()`,
    '[class.pulsing]': 'pulsing()',
  },
})
export class CallButtonComponent {
  readonly kind = input.required<'answer' | 'end'>({ alias: 'app-call-button' });
  /** The diameter in px. */
  readonly size = input<32 | 40 | 48>(48);
  /** Whether the button pulses to draw attention to a ringing call. */
  readonly pulsing = input(false, { transform: booleanAttribute });
}
