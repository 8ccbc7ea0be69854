/*
 * Holds the text and number being typed for one interaction and sends them as an SMS. Typed values
 * are saved as a draft on the interaction and read back when another one is opened. Sending clears
 * the text and the draft before the request, and a failure puts the message back. The user may
 * switch to another client during the request, so everything after it goes by the id captured at
 * the start.
 */
import { Component, computed, inject, input, linkedSignal, untracked } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { toLoggedError } from '@core/http/logged-error.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import { hasInternationalLength, normalizePhone } from '@core/utils/phone-utils.model';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import { isPhoneChannel } from '@data/interactions/interaction-rules.model';
import type { Interaction } from '@data/interactions/interaction.model';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import { InteractionsService } from '@data/interactions/interactions.service';
import { isNewMessageId, NEW_CHANNEL_ID } from '@data/interactions/placeholder-interaction.model';
import { MessagesController } from '@data/messages/messages.controller';
import { AutoFocusDirective } from '@ui-kit/directives/auto-focus.directive';

/** Writes text messages. What is typed stays with its client until it is sent. */
@Component({
  selector: 'app-message-editor',
  imports: [AutoFocusDirective, PhonePipe],
  templateUrl: './message-editor.component.html',
  styleUrl: './message-editor.component.scss',
})
export class MessageEditorComponent {
  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly interactionsService = inject(InteractionsService);
  private readonly messagesController = inject(MessagesController);
  private readonly toast = inject(ToastNotificationsService);

  readonly interaction = input.required<Interaction>();

  /**
   * Notifies only when the id itself changes, although the interaction object is replaced more
   * often. The text, the number and the sending state are reset by it.
   */
  private readonly id = computed(() => this.interaction().id);
  // The interaction changes with every event; only another one brings another text.
  protected readonly text = linkedSignal(() => {
    this.id();
    return untracked(this.interaction).draft?.message ?? '';
  });
  protected readonly number = linkedSignal(() => {
    this.id();
    return untracked(this.interaction).draft?.number ?? '';
  });
  protected readonly isNewMessage = computed(() => isNewMessageId(this.id()));
  protected readonly channels = computed(() =>
    (this.interaction().channels ?? []).filter(isPhoneChannel),
  );
  protected readonly businessNumber = toSignal(
    inject(BusinessNumbersQuery).selectCommunicationBusinessNumber(),
  );
  /**
   * An existing conversation uses its active channel, a new message the typed number. While that
   * number is too short or no channel is active, this is undefined and blocks sending.
   */
  private readonly receiver = computed(() => {
    if (!this.isNewMessage()) return this.channels().find(({ active }) => active);
    const phone = normalizePhone(this.number());
    return hasInternationalLength(phone) ? { channelId: NEW_CHANNEL_ID, phone } : undefined;
  });
  /** Whether a message to this client is on its way. */
  private readonly isSending = linkedSignal({ source: this.id, computation: () => false });
  /**
   * Gives the last value checked, not a boolean, so use it only as a condition. Text of spaces
   * alone doesn't count.
   */
  protected readonly canSend = computed(
    () => !this.isSending() && this.text().trim() && this.receiver() && this.businessNumber(),
  );

  protected saveDraft(): void {
    const [message, number] = [this.text(), this.number()];
    // Clearing both fields removes the draft instead of storing an empty one.
    const draft = message || number ? { message, number, date: new Date() } : null;
    this.interactionsService.updateDraft(this.id(), draft);
  }

  protected chooseNumber(channelId: string): void {
    this.interactionsService.updateActiveChannelId(this.id(), channelId);
  }

  protected async send(): Promise<void> {
    const interaction = this.interaction();
    // Read before the text is cleared and the request starts, because these signals may belong to
    // another client by the time it fails.
    const [message, number, clientNumber] = [this.text().trim(), this.number(), this.receiver()];
    const businessNumber = this.businessNumber();
    // Must come before the text is cleared, as empty text makes `canSend` false. The other two
    // checks narrow the types.
    if (!this.canSend() || !clientNumber || !businessNumber) return;
    this.isSending.set(true);
    // The next message can be begun at once.
    this.text.set('');
    // Goes by the captured interaction, and a failure writes the draft again.
    this.interactionsService.updateDraft(interaction.id, null);
    try {
      await this.messagesController.send(
        { type: 'SMS', message, clientNumber, businessNumber },
        interaction,
      );
    } catch (error) {
      console.error('[MessageEditorComponent.send]:', toLoggedError(error));
      this.toast.openDefaultError();
      this.giveBack(interaction.id, message, number);
    } finally {
      // Switching clients has already reset the flag. If a message to 'a' ends while one to 'b' is
      // being sent, clearing it here would allow a second send to 'b'.
      if (this.id() === interaction.id) this.isSending.set(false);
    }
  }

  /** Puts a message that has not gone out before what was begun since. */
  private giveBack(id: string, text: string, number: string): void {
    // Taken from the store, since the editor may be showing another client by now. A failed 'Hi'
    // and a begun 'Are you' become two lines, 'Hi' first.
    const begun = this.interactionsQuery.getEntity(id)?.draft?.message;
    const message = begun ? `${text}\n${begun}` : text;
    this.interactionsService.updateDraft(id, { message, number, date: new Date() });
    // `text` doesn't follow draft changes under the same id, so it is set by hand. Another
    // client's text stays untouched; this draft is read when its client is opened again.
    if (this.id() === id) this.text.set(message);
  }
}
