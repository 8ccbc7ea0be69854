/*
 * Lets the user type a phone number and looks for a client who already has it. The number belongs
 * to the parent: each change is emitted, and the search starts only when the parent passes the new
 * value back through `phone`. The client found becomes a card, and a click on the card emits that
 * client, so that the parent can open it.
 */
import {
  booleanAttribute,
  Component,
  computed,
  inject,
  input,
  output,
  signal,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { hasInternationalLength } from '@core/utils/phone-utils.model';
import type { ContactCardInfo } from '@data/people/contact-card.model';
import { OutlinedContactCardComponent } from '@data/people/outlined-contact-card.component';
import { getInteractionDisplayName } from '@data/interactions/interaction-rules.model';
import type { Interaction } from '@data/interactions/interaction.model';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import { InputComponent } from '@ui-kit/inputs/input.component';
import { concat, of, switchMap, timer } from 'rxjs';

/** The search starts when the user has stopped typing for this long. */
const TYPING_PAUSE_MS = 300;

/**
 * The field for the number of a new message. If a client already has this number, a card with a
 * button to open that client appears.
 */
@Component({
  selector: 'app-phone-search-input',
  imports: [InputComponent, OutlinedContactCardComponent],
  template: `
    <app-input
      type="phone"
      label="Phone number"
      errorText="Number must contain 11 to 15 digits"
      edit
      focusIfEdit
      [allowClear]="false"
      [readonly]="readonly()"
      [text]="phone()"
      [hasError]="wasLeft() && !!phone() && !isComplete()"
      (textChange)="change($event)"
      (focusout)="wasLeft.set(true)"
    />
    @if (card(); as card) {
      <app-outlined-contact-card
        label="This number is associated with an existing contact"
        [contact]="card"
        (goToClick)="open()"
      />
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      gap: var(--space-s);
    }
  `,
})
export class PhoneSearchInputComponent {
  private readonly interactionsQuery = inject(InteractionsQuery);

  readonly phone = input.required<string>();
  readonly readonly = input(false, { transform: booleanAttribute });
  readonly phoneChanged = output<string>();
  readonly goToContact = output<Interaction>();

  /**
   * Delays the error until the user leaves the field, so that a number isn't marked as wrong while
   * it is being typed.
   */
  protected readonly wasLeft = signal(false);
  protected readonly isComplete = computed(() => hasInternationalLength(this.phone()));
  /**
   * Each new number first emits `undefined`, which removes the card of the previous number at
   * once. `switchMap` also cancels the previous pause or search, so a late result can't appear
   * next to a different number.
   */
  private readonly client = toSignal(
    toObservable(this.phone).pipe(
      switchMap((phone) => concat(of(undefined), this.findClient(phone))),
    ),
  );
  /**
   * Shows the number from the field, not one taken from the client's data.
   */
  protected readonly card = computed<ContactCardInfo | null>(() => {
    const client = this.client();
    if (!client) return null;
    const displayName = getInteractionDisplayName(client);
    return { id: client.id, displayName, phone: this.phone(), avatar: client.avatar };
  });

  protected change(phone: string): void {
    this.wasLeft.set(false);
    this.phoneChanged.emit(phone);
  }

  protected open(): void {
    const client = this.client();
    // The card stays on the page until the next render, so the client may already be gone when the
    // click arrives.
    if (client) this.goToContact.emit(client);
  }

  private findClient(phone: string) {
    // An incomplete number, or an empty field, clears the result without a pause or a search.
    if (!hasInternationalLength(phone)) return of(undefined);
    return timer(TYPING_PAUSE_MS).pipe(
      switchMap(() => this.interactionsQuery.findClientWithLoading(phone)),
    );
  }
}
