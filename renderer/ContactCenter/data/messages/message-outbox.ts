import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { toLoggedError } from '@core/http/logged-error.model';
import { ANSWER_WAIT_MS, isRefusal, waitForAnswer } from '@core/http/lost-answer.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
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
  withoutMessage,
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
  /** Emits the id of the interaction when one of its messages has been delivered. */
  readonly sentTo$ = this.sentTo.asObservable();

  constructor() {
    this.deliveries.delivered$.pipe(takeUntilDestroyed()).subscribe((guid) => this.finish(guid));
    void this.recover();
  }

  /**
   * Whether a message to this client is in the state `sending` or `checking`. If so, the user can't
   * send another message to this client yet.
   */
  isSending(interactionId: string): boolean {
    return this.outgoingMessages.findNumberUnderway(interactionId) !== undefined;
  }

  /** Empties the message field immediately. If the message can't be sent, puts it back there. */
  async send(message: CommunicationMessageInterface, interaction: Interaction): Promise<void> {
    const outgoing = this.createOutgoing(message, interaction);
    const { guid, earlier } = outgoing;
    this.outgoingMessages.add(outgoing);
    if (earlier.length === 0) this.change(guid, 'sent');
    else if (!(await this.checkEarlier(outgoing))) return;
    try {
      const answer = this.messagesController.send(message, interaction);
      // `confirm` is called even if the response arrives after the timeout of `waitForAnswer`.
      await waitForAnswer(answer.then(({ id }) => this.deliveries.confirm(guid, id)));
    } catch (error) {
      this.fail(guid, error);
    }
  }

  private createOutgoing(
    { clientNumber, message: text = '', files = [] }: CommunicationMessageInterface,
    { id, lastRequestTime, hasServiceTime }: Interaction,
  ): OutgoingMessage {
    const { phone = '' } = clientNumber;
    const interactionId = this.interactionsQuery.getCurrentId(id);
    const before = hasServiceTime ? lastRequestTime : undefined;
    return {
      guid: randomGuid(),
      state: 'new',
      interactionId,
      phone,
      text,
      files: this.fileUploadService.getContactCache(interactionId)?.files,
      fileCount: files.length,
      after: (before ?? new Date(Date.now() - CLOCK_TOLERANCE_MS)).toISOString(),
      earlier: this.outgoingMessages.listUnanswered(phone),
    };
  }

  /**
   * The backend may have delivered earlier messages to the same number without a response. Searches
   * the history for them. If one was delivered or the search fails, puts the new message back into
   * its field and returns false, so that the client doesn't receive the same text twice.
   */
  private async checkEarlier(message: OutgoingMessage): Promise<boolean> {
    const { earlier } = message;
    for (const { guid } of [message, ...earlier]) this.change(guid, 'sent-again');
    try {
      await waitForAnswer(Promise.all(earlier.map(({ guid }) => this.deliveries.search(guid))));
      if (!earlier.some((sent) => this.wasDelivered(sent))) {
        for (const { guid } of [message, ...earlier]) this.change(guid, 'earlier-lost');
        return true;
      }
      this.stopCheck(message);
    } catch (error) {
      this.stopCheck(message, error);
    }
    return false;
  }

  /**
   * Puts the message back into its field, without text and files that the client has already
   * received in earlier messages.
   */
  private stopCheck({ guid, text, files, earlier }: OutgoingMessage, error?: unknown): void {
    const delivered = earlier.filter((sent) => this.wasDelivered(sent));
    const deliveredFiles = delivered.flatMap((sent) => sent.files?.map(({ file }) => file) ?? []);
    const message = this.change(guid, 'check-stopped', {
      text: delivered.reduce((rest, sent) => withoutMessage(rest, sent.text), text),
      files: files?.filter(({ file }) => !deliveredFiles.includes(file)),
    });
    for (const sent of earlier) this.change(sent.guid, 'check-stopped');
    if (!message) return;
    if (delivered.length > 0) this.tellDelivery(message);
    else if (error) this.tellFailure(message, error, "wasn't sent");
  }

  /** A message that is no longer in the store was delivered. Another window may have removed it. */
  private wasDelivered({ guid }: EarlierMessage): boolean {
    return !this.outgoingMessages.get(guid);
  }

  private fail(guid: string, error: unknown): void {
    const message = this.change(guid, isRefusal(error) ? 'refused' : 'unanswered');
    // If `change` had no effect, a realtime event has already shown that the message was delivered.
    if (!message) return;
    // The company may no longer own the number that the message was sent from.
    if (isRefusal(error) && error.status === 403) {
      void this.businessNumbersQuery.reload({ skipLoadingIndication: true });
    }
    const outcome = isRefusal(error) ? "wasn't sent" : 'may not have been sent';
    if (!this.limit.startAfter(error)) this.tellFailure(message, error, outcome);
  }

  private finish(guid: string): void {
    const message = this.change(guid, 'delivered');
    if (!message) return;
    if (message.state === 'returned') this.tellDelivery(message);
    const { interactionId, phone } = message;
    this.sentTo.next(interactionId);
    if (!isNewMessageId(interactionId)) return;
    // The backend creates a contact for the number. Once the contact is loaded, it replaces the
    // list entry of the new message.
    this.interactionsQuery
      .selectByPhone(phone)
      .pipe(filterDefined(), take(1), takeUntil(timer(NEW_CLIENT_WAIT_MS)))
      .subscribe(({ id }) => this.interactionsService.finishNewMessage(id, phone));
  }

  /**
   * Takes over messages from windows that were closed, and finds out whether they were delivered.
   */
  private async recover(): Promise<void> {
    const messages = await this.outgoingMessages.takeOver();
    for (const message of messages) if (message.state === 'checking') this.stopCheck(message);
    for (const message of messages)
      if (message.state !== 'checking') void this.recoverSent(message);
  }

  private async recoverSent({ guid, state }: OutgoingMessage): Promise<void> {
    const search = this.deliveries.searchUntilRead(guid);
    if (state === 'sending') {
      await Promise.race([search, sleep(ANSWER_WAIT_MS)]);
      this.change(guid, 'unanswered');
      return;
    }
    await search;
    const message = this.outgoingMessages.get(guid);
    if (message?.text && !this.fields.hasText(message)) this.change(guid, 'deleted');
  }

  /**
   * Applies an event to a message, and updates the message field. To put only a part of the message
   * back into the field, pass this part as `content`. Returns undefined if the event has no effect.
   */
  private change(
    guid: string,
    event: OutgoingMessageEvent,
    content?: MessageContent,
  ): OutgoingMessage | undefined {
    const message = this.outgoingMessages.get(guid);
    const step = this.outgoingMessages.change(guid, event);
    if (!message || !step) return undefined;
    if (step.field === 'removed') this.fields.remove(message);
    if (step.field === 'put back') this.fields.putBack({ ...message, ...content });
    return message;
  }

  private tellDelivery(message: OutgoingMessage): void {
    if (this.fields.isEmpty(message)) return;
    const receiver = this.getReceiverName(message);
    this.toast.openWarning(
      `Your earlier message to ${receiver} was delivered after all. Check what is left before you send it.`,
    );
  }

  private tellFailure(message: OutgoingMessage, error: unknown, outcome: string): void {
    console.error('[MessageOutbox.send]:', toLoggedError(error));
    const id = this.fields.findInteractionId(message);
    if (this.interactionsQuery.getActiveId() === id) {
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
