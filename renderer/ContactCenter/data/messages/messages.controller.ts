import { inject, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { FileLoader } from '@core/utils/file-loader.service';
import { filterDefined } from '@core/utils/stream-operators.model';
import { firstValueFrom, Subject, take, takeUntil, timer } from 'rxjs';
import { CommunicationsService } from '../communications/communications.service';
import type { Interaction } from '../interactions/interaction.model';
import { InteractionsQuery } from '../interactions/interactions.query';
import { InteractionsService } from '../interactions/interactions.service';
import { isNewMessageId } from '../interactions/placeholder-interaction.model';
import { UsersQuery } from '../users/users.query';
import {
  type CommunicationMessageInterface,
  mapToInteraction,
  mapToRequest,
  type MessageSendResult,
} from './message.model';
import { type AttachmentsKind, MessagesApiService } from './messages-api.service';

/** How long the backend may take to create a contact for a new number. */
const NEW_CLIENT_WAIT_MS = 5000;

/** Sends messages, and shows them without waiting for their events. */
@Service()
export class MessagesController {
  private readonly messagesApiService = inject(MessagesApiService);
  private readonly communicationsService = inject(CommunicationsService);
  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly interactionsService = inject(InteractionsService);
  private readonly usersQuery = inject(UsersQuery);
  private readonly fileLoader = inject(FileLoader);

  private readonly sentTo = new Subject<string>();
  /** Emits the interaction to which a message has gone out. */
  readonly sentTo$ = this.sentTo.asObservable();

  /** Throws only if the message was not sent, which the caller shows. */
  send(
    message: CommunicationMessageInterface,
    interaction: Interaction,
  ): Promise<MessageSendResult> {
    const sending = this.sendAndShow(message, interaction);
    this.communicationsService.trackSending(sending);
    return sending;
  }

  /** Downloads all attachments as one archive. */
  async downloadAttachments(
    requestGuid: string,
    fileName: string,
    kind?: AttachmentsKind,
  ): Promise<true> {
    const blob = await this.messagesApiService.downloadAttachments(requestGuid, kind);
    this.fileLoader.downloadBlob(blob, { fileName });
    return true;
  }

  async getAttachmentLink(requestGuid: string, fileName: string): Promise<string> {
    const { message } = await this.messagesApiService.getAttachmentLink(requestGuid, fileName);
    return message;
  }

  private async sendAndShow(
    message: CommunicationMessageInterface,
    { id }: Interaction,
  ): Promise<MessageSendResult> {
    const result = await this.messagesApiService.sendMessage(message);
    const steps = [
      () => !isNewMessageId(id) && this.updateInteraction(id, message, result),
      () => this.addRequest(message, result),
    ];
    for (const step of steps) {
      try {
        await step();
      } catch (error) {
        // The message was sent, and its events will add what is missing.
        console.error('[MessagesController.send]:', result.id, toLoggedError(error));
      }
    }
    if (isNewMessageId(id)) this.openReceiver(message, result);
    this.sentTo.next(id);
    return result;
  }

  private async updateInteraction(
    id: string,
    message: CommunicationMessageInterface,
    result: MessageSendResult,
  ): Promise<void> {
    // A new contact may have replaced the interaction meanwhile.
    const current = this.interactionsQuery.getEntity(this.interactionsQuery.getCurrentId(id));
    if (!current) return;
    await this.interactionsService.updateInteraction(mapToInteraction(current, message, result));
  }

  private async addRequest(
    message: CommunicationMessageInterface,
    result: MessageSendResult,
  ): Promise<void> {
    const user = await firstValueFrom(this.usersQuery.selectCurrentUser());
    // Without the users, the event of the message adds it.
    if (user) this.communicationsService.upsertRequest(mapToRequest(message, result, user));
  }

  /** Puts the receiver in the place of the new message, once the backend has a contact for the number. */
  private openReceiver(message: CommunicationMessageInterface, result: MessageSendResult): void {
    const [number] = result.destinationPhoneNumbers;
    if (!number) return;
    this.interactionsQuery
      .selectByPhone(number)
      .pipe(filterDefined(), take(1), takeUntil(timer(NEW_CLIENT_WAIT_MS)))
      .subscribe(({ id }) => {
        this.interactionsService.finishNewMessage(id, number);
        void this.updateInteraction(id, message, result);
      });
  }
}
