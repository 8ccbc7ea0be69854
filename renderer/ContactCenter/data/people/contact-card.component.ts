/*
 * Renders one contact's avatar, name and formatted phone number above a button, and reports a
 * click by emitting the contact's id. It neither loads the contact nor navigates, so both are up
 * to the parent. If the name is empty, the phone number takes its place as the bold line instead
 * of appearing a second time below it.
 */
import { Component, input, output } from '@angular/core';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { UserIconComponent } from './user-icon.component';
import type { ContactCardInfo } from './contact-card.model';

/** A card with a client's name and number, for menus and popovers. */
@Component({
  selector: 'app-contact-card',
  imports: [CutTextDirective, PhonePipe, UserIconComponent],
  template: `
    <header>
      <app-user-icon
        size="pre-medium"
        [imageUrl]="contact().avatar"
        [name]="contact().displayName"
      />
      <div class="texts" appCutText>
        @if (contact().displayName; as name) {
          <b>{{ name }}</b>
          <span>{{ contact().phone | phone }}</span>
        } @else {
          <b>{{ contact().phone | phone }}</b>
        }
      </div>
    </header>
    <button type="button" class="primary" (click)="goToClick.emit(contact().id)">
      Open contact
    </button>
  `,
  styleUrl: './contact-card.component.scss',
})
export class ContactCardComponent {
  /**
   * Required, because the template reads its fields without a fallback.
   */
  readonly contact = input.required<ContactCardInfo>();
  /** Emits the contact's id when the user clicks the button. */
  readonly goToClick = output<string>();
}
