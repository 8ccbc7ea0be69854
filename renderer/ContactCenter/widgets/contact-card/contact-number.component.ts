/*
 * Renders one phone number row around an inline phone field and leaves the decisions about the
 * number to its parent. Typing, saving, undoing and deleting go up as outputs, and the result
 * comes back down through inputs such as the error and the edit flag. Calls and the jump to
 * another client's card are handled here directly. One error input drives three displays: text
 * inside the field, text below it, or the card of the client who already has the number.
 */
import {
  booleanAttribute,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  model,
  output,
  viewChild,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { hasContactMark } from '@data/interactions/contact-marks.model';
import {
  INTERACTION_ID_QUERY_KEY,
  INTERACTION_TAB_QUERY_KEY,
  type InteractionsTab,
} from '@data/interactions/interactions-tab.model';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import { ContactCardComponent } from '@data/people/contact-card.component';
import { InputErrorComponent } from '@ui-kit/inputs/input-error.component';
import { CardCallsService } from './card-calls.service';
import { ClientAnalyticsService } from './client-analytics.service';
import type { NumberError } from './number-error.model';
import { PhoneInputInlineComponent } from './phone-input-inline.component';

/** A row with a client's phone number, or with the field for a new number. */
@Component({
  selector: 'app-contact-number',
  imports: [ContactCardComponent, InputErrorComponent, PhoneInputInlineComponent],
  template: `
    <span class="index" [class.new]="!channelId()">{{ index() }}</span>
    <div class="field">
      <app-phone-input-inline
        placeholder="Add number..."
        [phone]="number()"
        [recordId]="contactId()"
        [unsavedPhone]="unsavedNumber()"
        [edit]="edit()"
        [readonly]="readonly()"
        [allowDelete]="allowDelete()"
        [deleteDisabled]="deleteDisabled()"
        deleteDisabledTooltip="The only number associated with client can't be deleted"
        [loading]="isProcessing()"
        [newContact]="newContact()"
        [focusIfEdit]="focusIfEdit()"
        [callButtonDisabled]="cardCalls.isDisabled()"
        [error]="blockingError()"
        (toggleEdit)="edit.set($event)"
        (phoneChange)="onChange($event)"
        (save)="save.emit($event)"
        (undoChanges)="undoChanges.emit()"
        (delete)="delete.emit()"
        (callButtonClick)="cardCalls.call(number())"
      />
      @if (index() === 1 && number() && !edit() && !isProcessing()) {
        <span class="main">Main</span>
      }
    </div>
    @if (error(); as error) {
      @if (error.kind === 'failed') {
        <app-input-error [text]="error.text" />
      }
    }
    @if (owner(); as owner) {
      <app-contact-card [contact]="owner" (goToClick)="openContact($event)" />
    }
  `,
  styleUrl: './contact-number.component.scss',
})
export class ContactNumberComponent {
  readonly contactId = input.required<string>();
  /** Undefined for a number that is being added. */
  readonly channelId = input<string>();
  readonly number = input('');
  /** A number that the user typed earlier but didn't save. The editor opens with this number. */
  readonly unsavedNumber = input<string | null>(null);
  /**
   * Counts from 1: the template puts the "Main" label on row 1, and only while that row has a
   * number, is closed and isn't being processed.
   */
  readonly index = input.required<number>();
  /**
   * Two-way, because the field's toggle event writes it here while the parent can also open or
   * close the editor.
   */
  readonly edit = model(false);
  readonly readonly = input(false, { transform: booleanAttribute });
  readonly allowDelete = input(false, { transform: booleanAttribute });
  readonly deleteDisabled = input(false, { transform: booleanAttribute });
  readonly newContact = input(false, { transform: booleanAttribute });
  readonly focusIfEdit = input(false, { transform: booleanAttribute });
  readonly loading = input(false, { transform: booleanAttribute });
  readonly error = input<NumberError>();

  readonly phoneChange = output<string>();
  readonly save = output<string>();
  readonly undoChanges = output();
  readonly delete = output();

  private readonly clientAnalytics = inject(ClientAnalyticsService);
  private readonly router = inject(Router);
  protected readonly cardCalls = inject(CardCallsService);
  /**
   * Reading a required view child before the view exists throws, so `focus()` may only be called
   * once the row has rendered. `ContactPropertiesComponent` therefore calls it from
   * `afterNextRender`.
   */
  private readonly field = viewChild.required(PhoneInputInlineComponent);

  /**
   * The empty object stands in until the query first emits, so `marks()` is never undefined
   * because of a late first value.
   */
  private readonly marks = toSignal(inject(InteractionsQuery).select('processingByContacts'), {
    initialValue: {},
  });
  /**
   * Busy if the parent says so or if the store holds a phone mark for this contact and channel. A
   * row for a new number passes an undefined channel id.
   */
  protected readonly isProcessing = computed(
    () =>
      this.loading() || hasContactMark(this.marks(), this.contactId(), 'phones', this.channelId()),
  );
  /**
   * The error that prevents the user from saving the number. Null after a failed request, so that
   * the user can try again.
   */
  protected readonly blockingError = computed(() => {
    // An 'invalid' or 'taken' error yields its text, while no error yields null.
    const error = this.error();
    return error && error.kind !== 'failed' ? error.text : null;
  });
  /**
   * The other client who already has the typed number. Undefined once the user continues to type.
   */
  protected readonly owner = linkedSignal(() => {
    // A linked signal rather than a computed one, since `onChange` must clear it before the parent
    // replaces the error. The cleared value lasts until `error()` changes.
    const error = this.error();
    return error?.kind === 'taken' ? error.owner : undefined;
  });

  /** Opens the editor and focuses its field. */
  focus(): void {
    this.field().focus();
  }

  protected onChange(phone: string): void {
    // Cleared before emitting, because listeners run synchronously and may set a new error that a
    // later reset would wipe.
    this.owner.set(undefined);
    this.phoneChange.emit(phone);
  }

  protected openContact(id: string): void {
    this.clientAnalytics.sendEvent('Open_Existing_Contact_Card');
    const tab: InteractionsTab = 'Clients';
    const queryParams = { [INTERACTION_TAB_QUERY_KEY]: tab, [INTERACTION_ID_QUERY_KEY]: id };
    // Empty commands keep the current route, and merging replaces just these two query parameters
    // while the others stay.
    void this.router.navigate([], { queryParams, queryParamsHandling: 'merge' });
  }
}
