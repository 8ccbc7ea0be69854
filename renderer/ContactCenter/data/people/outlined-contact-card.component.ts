/*
 * Renders a contact as a bordered box with a line of text above it and a compact button beside the
 * name. Clicking the button only emits the contact's id, and the parent decides what to do with
 * it. The layout builds on the stylesheet of the plain contact card, so a change there affects
 * both cards.
 */
import { Component, input, output } from '@angular/core';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { UserIconComponent } from './user-icon.component';
import type { ContactCardInfo } from './contact-card.model';

/** Shown below a phone number field if the number already belongs to a client. */
@Component({
  selector: 'app-outlined-contact-card',
  imports: [CutTextDirective, PhonePipe, UserIconComponent],
  template: `
    <p>{{ label() }}</p>
    <header>
      <app-user-icon
        size="pre-medium"
        [imageUrl]="contact().avatar"
        [name]="contact().displayName"
      />
      <div class="texts" appCutText>
        <b>{{ contact().displayName }}</b>
        <span>{{ contact().phone | phone }}</span>
      </div>
      <button type="button" class="secondary" (click)="goToClick.emit(contact().id)">Open</button>
    </header>
  `,
  styleUrl: './contact-card.component.scss',
  styles: `
    :host {
      gap: 4px;
      padding: 0;
    }
    p {
      color: var(--text-muted);
      font: var(--text-small);
    }
    header {
      padding: 12px;
      border: 1px solid var(--border-strong);
      border-radius: var(--radius-m);
    }
  `,
})
export class OutlinedContactCardComponent {
  readonly contact = input.required<ContactCardInfo>();
  /**
   * If this is empty, the paragraph above the box is still rendered, just without text.
   */
  readonly label = input('');
  /** Emits the contact's id when the user clicks "Open". */
  readonly goToClick = output<string>();
}
