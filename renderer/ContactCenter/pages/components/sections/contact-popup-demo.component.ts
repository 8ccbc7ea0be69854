/*
 * Shows one sample contact in a plain card, in a card that gets just the phone number, and in an
 * outlined card with a custom label. The demo directory is provided on the component itself, so
 * the cards inject it from here.
 */
import { Component } from '@angular/core';
import { ContactCardComponent } from '@data/people/contact-card.component';
import { OutlinedContactCardComponent } from '@data/people/outlined-contact-card.component';
import { demoDirectory } from '../demo-directory';

@Component({
  selector: 'app-contact-popup-demo',
  imports: [ContactCardComponent, OutlinedContactCardComponent],
  template: `
    <h2>Icons</h2>
    <div class="demo-panel light">
      <app-contact-card [contact]="contact" />
      <app-contact-card [contact]="{ id: '', displayName: '', phone: contact.phone }" />
      <app-outlined-contact-card label="Add a custom label here" [contact]="contact" />
    </div>
  `,
  styles: `
    app-contact-card {
      width: 300px;
      border: 1px solid var(--border);
      border-radius: 8px;
    }
    app-outlined-contact-card {
      width: 366px;
    }
  `,
  providers: demoDirectory,
})
export class ContactPopupDemoComponent {
  /**
   * The second card reads its phone from here too, so a change shows in all three cards.
   */
  protected readonly contact = { id: '', displayName: 'Taylor Weaver', phone: '+15550100142' };
}
