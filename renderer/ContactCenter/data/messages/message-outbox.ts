import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { toLoggedError } from '@core/http/logged-error.model';
import { ANSWER_WAIT_MS, isRefusal, waitForAnswer } from '@core/http/lost-answer.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { partition } from '@core/utils/array-utils.model';
import { sleep } from '@core/utils/async-utils.model';
import { randomGuid } from '@core/utils/guid-utils.model';
import { formatPhone } from '@core/utils/phone-utils.model';
import { filterDefined } from '@core/utils/stream-operators.model';
import { MS_IN_MINUTE } from '@core/utils/time-units.model';
import { Subject, take, takeUntil, timer } from 'rxjs';
import { BusinessNumbersQuery } from '../business-numbers/business-numbers.query';
import { FileUploadService } from '../interactions/file-upload.service';
import { getInteractionDisplayName } from '../interactions/interaction-rules.model';
import type { Interaction } from '../interactions/interaction.model';
import { InteractionsQuery } from '../interactions/interactions.query';
import { InteractionsService } from '../interactions/interactions.service';
import { isNewMessageId } from '../interactions/placeholder-interaction.model';
import { MessageDeliveries } from './message-deliveries';
import { MessageFields } from './message-fields';
import { MessageLimit } from './message-limit';
import type { CommunicationMessageInterface } from './message.model';
import { MessagesController } from './messages.controller';
import {
  type EarlierMessage,
  type MessageContent,
  type OutgoingMessage,
  type OutgoingMessageEvent,
  removeMessageText,
} from './outgoing-message.model';
import { OutgoingMessagesStore } from './outgoing-messages.store';

/** The maximum difference between this computer's clock and the backend's. */
const CLOCK_TOLERANCE_MS = 5 * MS_IN_MINUTE;
/** How long to wait for the backend to create a contact for a new number. */
const NEW_CLIENT_WAIT_MS = 5000;

/**
 * Sends messages. If the backend's response to a message is lost, makes sure that the client
 * doesn't receive the message twice. `outgoing-message.model.ts` shows the states of a message.
 */
@Service()
export class MessageOutbox {
  private readonly businessNumbersQuery = inject(BusinessNumbersQuery);
  private readonly fileUploadService = inject(FileUploadService);
  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly interactionsService = inject(InteractionsService);
  private readonly deliveries = inject(MessageDeliveries);
  private readonly fields = inject(MessageFields);
  private readonly limit = inject(MessageLimit);
  private readonly messagesController = inject(MessagesController);
  private readonly outgoingMessages = inject(OutgoingMessagesStore);
  private readonly toast = inject(ToastNotificationsService);

  private readonly sentTo = new Subject<string>();
  /** Emits the `interactionId` of each delivered message. */
  readonly sentTo$ = this.sentTo.asObservable();

  constructor() {
    this.deliveries.delivered$
      .pipe(takeUntilDestroyed())
      .subscribe((guid) => this.finishMessage(guid));
    void this.recoverMessages();
  }

  /**
   * Whether a message to this client is in the state `sending` or `checking`. If so, the user can't
   * send another message to this client yet.
   */
  isSending(interactionId: string): boolean {
    return this.outgoingMessages.findNumberBeingMessaged(interactionId) !== undefined;
  }

  /** Clears the message field immediately. If the message can't be sent, puts the text back. */
  async send(message: CommunicationMessageInterface, interaction: Interaction): Promise<void> {
    const outgoingMessage = this.createOutgoingMessage(message, interaction);
    const { guid, earlier: unansweredMessages } = outgoingMessage;
    this.outgoingMessages.add(outgoingMessage);
    if (unansweredMessages.length === 0) {
      this.applyEvent(guid, 'sent');
    } else {
      const canBeSent = await this.checkEarlierMessages(outgoingMessage);
      if (!canBeSent) return;
    }
    try {
      const answer = this.messagesController.send(message, interaction);
      // Confirms the delivery even if the response arrives after the timeout of `waitForAnswer`.
      await waitForAnswer(answer.then(({ id }) => this.deliveries.confirmDelivery(guid, id)));
    } catch (error) {
      this.handleSendingError(guid, error);
    }
  }

  private createOutgoingMessage(
    { clientNumber, message: text = '', files = [] }: CommunicationMessageInterface,
    { id, lastRequestTime, hasServiceTime }: Interaction,
  ): OutgoingMessage {
    const { phone = '' } = clientNumber;
    const interactionId = this.interactionsQuery.getCurrentId(id);
    const lastServiceTime = hasServiceTime ? lastRequestTime : undefined;
    const historySearchStart = lastServiceTime ?? new Date(Date.now() - CLOCK_TOLERANCE_MS);
    const unansweredMessages = this.outgoingMessages.listUnanswered(phone);
    return {
      guid: randomGuid(),
      state: 'new',
      interactionId,
      phone,
      text,
      files: this.fileUploadService.getContactCache(interactionId)?.files,
      fileCount: files.length,
      after: historySearchStart.toISOString(),
      earlier: unansweredMessages,
    };
  }

  /**
   * Call this if the backend neither confirmed nor refused earlier messages to the same number.
   * Returns true if none of them was delivered. Otherwise puts the new message back into the
   * message field, because the client may already have received the text.
   */
  private async checkEarlierMessages(message: OutgoingMessage): Promise<boolean> {
    const { earlier: earlierMessages } = message;
    const allMessages = [message, ...earlierMessages];
    for (const { guid } of allMessages) this.applyEvent(guid, 'sent-again');
    try {
      const searches = earlierMessages.map(({ guid }) => this.deliveries.searchHistory(guid));
      await waitForAnswer(Promise.all(searches));
    } catch (error) {
      this.cancelAfterCheck(message, error);
      return false;
    }
    const isAnyDelivered = earlierMessages.some((earlier) => this.wasDelivered(earlier));
    if (isAnyDelivered) {
      this.cancelAfterCheck(message);
      return false;
    }
    for (const { guid } of allMessages) this.applyEvent(guid, 'earlier-lost');
    return true;
  }

  /**
   * Puts the unsent message back into the message field. Leaves out text and files that were
   * already delivered in an earlier message.
   */
  private cancelAfterCheck(message: OutgoingMessage, error?: unknown): void {
    const { guid, earlier: earlierMessages } = message;
    const deliveredMessages = earlierMessages.filter((earlier) => this.wasDelivered(earlier));
    const undeliveredContent = removeDeliveredContent(message, deliveredMessages);
    const cancelledMessage = this.applyEvent(guid, 'check-stopped', undeliveredContent);
    for (const earlier of earlierMessages) this.applyEvent(earlier.guid, 'check-stopped');
    if (!cancelledMessage) return;
    if (deliveredMessages.length > 0) this.showDeliveryWarning(cancelledMessage);
    else if (error) this.showSendingError(cancelledMessage, error, "wasn't sent");
  }

  /** During a check, the store only removes delivered messages, so a missing one was delivered. */
  private wasDelivered({ guid }: EarlierMessage): boolean {
    return !this.outgoingMessages.get(guid);
  }

  private handleSendingError(guid: string, error: unknown): void {
    const wasRefused = isRefusal(error);
    const message = this.applyEvent(guid, wasRefused ? 'refused' : 'unanswered');
    const isAlreadyDelivered = !message;
    if (isAlreadyDelivered) return;
    const mayHaveLostBusinessNumber = wasRefused && error.status === 403;
    if (mayHaveLostBusinessNumber) {
      void this.businessNumbersQuery.reload({ skipLoadingIndication: true });
    }
    const isLimitShown = this.limit.applyLimitFromError(error);
    if (isLimitShown) return;
    const outcome = wasRefused ? "wasn't sent" : 'may not have been sent';
    this.showSendingError(message, error, outcome);
  }

  private finishMessage(guid: string): void {
    const message = this.applyEvent(guid, 'delivered');
    if (!message) return;
    const { state: previousState, interactionId, phone } = message;
    const wasTextInField = previousState === 'returned';
    if (wasTextInField) this.showDeliveryWarning(message);
    this.sentTo.next(interactionId);
    if (isNewMessageId(interactionId)) this.replaceNewMessageEntry(phone);
  }

  /**
   * The backend creates a contact for the number of a new message. Once this contact is loaded, it
   * replaces the new message in the list.
   */
  private replaceNewMessageEntry(phone: string): void {
    this.interactionsQuery
      .selectByPhone(phone)
      .pipe(filterDefined(), take(1), takeUntil(timer(NEW_CLIENT_WAIT_MS)))
      .subscribe(({ id }) => this.interactionsService.finishNewMessage(id, phone));
  }

  /** Finds out what happened to the messages of windows that were closed. */
  private async recoverMessages(): Promise<void> {
    const messages = await this.outgoingMessages.takeOverMessages();
    const [unsentMessages, sentMessages] = partition(messages, ({ state }) => state === 'checking');
    for (const message of unsentMessages) this.cancelAfterCheck(message);
    for (const { guid, state } of sentMessages) {
      if (state === 'sending') void this.recoverMessageInFlight(guid);
      else void this.recoverReturnedMessage(guid);
    }
  }

  /**
   * Searches the history for the message. If the message isn't there, or the history can't be
   * loaded in time, puts the message back into the message field.
   */
  private async recoverMessageInFlight(guid: string): Promise<void> {
    const historySearch = this.deliveries.searchHistoryUntilLoaded(guid);
    await Promise.race([historySearch, sleep(ANSWER_WAIT_MS)]);
    this.applyEvent(guid, 'unanswered');
  }

  private async recoverReturnedMessage(guid: string): Promise<void> {
    await this.deliveries.searchHistoryUntilLoaded(guid);
    const undeliveredMessage = this.outgoingMessages.get(guid);
    if (!undeliveredMessage?.text) return;
    const hasUserDeletedText = !this.fields.hasTextInField(undeliveredMessage);
    if (hasUserDeletedText) this.applyEvent(guid, 'deleted');
  }

  /**
   * Applies an event to a message, and updates the message field. If the event puts the message
   * back into the field, `content` replaces the message's text and files. Returns the message in
   * its previous state, or undefined if the event has no effect.
   */
  private applyEvent(
    guid: string,
    event: OutgoingMessageEvent,
    content?: MessageContent,
  ): OutgoingMessage | undefined {
    const message = this.outgoingMessages.get(guid);
    const step = this.outgoingMessages.applyEvent(guid, event);
    if (!message || !step) return undefined;
    if (step.fieldText === 'removed') this.fields.removeMessage(message);
    if (step.fieldText === 'put back') this.fields.putMessageBack({ ...message, ...content });
    return message;
  }

  private showDeliveryWarning(message: OutgoingMessage): void {
    if (this.fields.isFieldEmpty(message)) return;
    const receiver = this.getReceiverName(message);
    this.toast.openWarning(
      `Your earlier message to ${receiver} was delivered after all. Check what is left before you send it.`,
    );
  }

  private showSendingError(message: OutgoingMessage, error: unknown, outcome: string): void {
    console.error('[MessageOutbox.send]:', toLoggedError(error));
    const isFieldVisible =
      this.interactionsQuery.getActiveId() === this.fields.findInteractionId(message);
    if (isFieldVisible) {
      this.toast.openDefaultError();
      return;
    }
    const receiver = this.getReceiverName(message);
    this.toast.openError(
      `Your message to ${receiver} ${outcome}. It's back in the message field of your conversation.`,
    );
  }

  private getReceiverName(message: OutgoingMessage): string {
    const id = this.fields.findInteractionId(message);
    const receiver = isNewMessageId(id) ? undefined : this.interactionsQuery.getEntity(id);
    return receiver ? getInteractionDisplayName(receiver) : formatPhone(message.phone);
  }
}

function removeDeliveredContent(
  { text, files }: MessageContent,
  deliveredMessages: readonly MessageContent[],
): MessageContent {
  let remainingText = text;
  for (const delivered of deliveredMessages) {
    remainingText = removeMessageText(remainingText, delivered.text);
  }
  const deliveredFiles = deliveredMessages
    .flatMap((delivered) => delivered.files ?? [])
    .map(({ file }) => file);
  const remainingFiles = files?.filter(({ file }) => !deliveredFiles.includes(file));
  return { text: remainingText, files: remainingFiles };
}
