/*
 * Lays out read-only versions of the phone and e-mail editors for one colleague and routes each
 * call button to the shared call service. The extension and the e-mail address keep their sections
 * even when they are empty, whereas the section with numbers is left out if there are none.
 */
import { Component, computed, inject, input } from '@angular/core';
import { isPhoneChannel } from '@data/interactions/interaction-rules.model';
import { CardCallsService } from './card-calls.service';
import type { ContactView } from './contact-view.model';
import { EmailInputComponent } from './email-input.component';
import { PhoneInputInlineComponent } from './phone-input-inline.component';

/** Shows a colleague's extension, phone numbers and e-mail address, which can't be edited here. */
@Component({
  selector: 'app-user-properties',
  imports: [EmailInputComponent, PhoneInputInlineComponent],
  template: `
    <section>
      <h5>Extension</h5>
      <app-phone-input-inline
        isExtension
        readonly
        placeholder="Add extension..."
        [phone]="contact().extension"
        [callButtonDisabled]="cardCalls.isDisabled()"
        (callButtonClick)="cardCalls.call(contact().extension)"
      />
    </section>
    @if (phones().length > 0) {
      <section>
        <h5>Numbers</h5>
        @for (phone of phones(); track phone) {
          <app-phone-input-inline
            readonly
            placeholder="Add user number..."
            [phone]="phone"
            [callButtonDisabled]="cardCalls.isDisabled()"
            (callButtonClick)="cardCalls.call(phone)"
          />
        }
      </section>
    }
    <section>
      <h5>Email</h5>
      <app-email-input readonly placeholder="Add user email..." [email]="contact().email" />
    </section>
  `,
  styleUrl: './properties.scss',
})
export class UserPropertiesComponent {
  readonly contact = input.required<ContactView>();

  protected readonly cardCalls = inject(CardCallsService);
  /**
   * Keeps only the phone channels and reduces them to their numbers. The rows are tracked by the
   * number itself, so a row is reused as long as its number stays in the list, even if the channel
   * objects are replaced.
   */
  protected readonly phones = computed(() =>
    this.contact()
      .channels.filter(isPhoneChannel)
      .map(({ phone }) => phone),
  );
}
