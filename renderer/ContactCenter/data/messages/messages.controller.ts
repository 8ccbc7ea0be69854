import { inject, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { FileLoader } from '@core/utils/file-loader.service';
import { firstValueFrom } from 'rxjs';
import { BusinessNumbersQuery } from '../business-numbers/business-numbers.query';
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

/** Sends messages, and shows them in the history before the realtime events about them arrive. */
@Service()
export class MessagesController {
  private readonly messagesApiService = inject(MessagesApiService);
  private readonly communicationsService = inject(CommunicationsService);
  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly interactionsService = inject(InteractionsService);
  private readonly usersQuery = inject(UsersQuery);
  private readonly businessNumbersQuery = inject(BusinessNumbersQuery);
  private readonly fileLoader = inject(FileLoader);

  /**
   * Throws if the message can't be sent. The caller has to show the error. Once the message has
   * been sent, errors are only logged.
   */
  send(
    message: CommunicationMessageInterface,
    interaction: Interaction,
  ): Promise<MessageSendResult> {
    const sending = this.sendAndShow(message, interaction);
    this.communicationsService.trackSending(sending, message.message ?? '');
    return sending;
  }

  /** Downloads the attachments of a message as one archive. */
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
    const pageUpdates = [
      () => this.updateListEntry(id, message, result),
      () => this.addRequest(message, result),
    ];
    for (const updatePage of pageUpdates) {
      try {
        await updatePage();
      } catch (error) {
        // Only logs the error, because the message was sent. The realtime events about the message
        // will update the page.
        console.error('[MessagesController.send]:', result.id, toLoggedError(error));
      }
    }
    return result;
  }

  private async updateListEntry(
    id: string,
    message: CommunicationMessageInterface,
    result: MessageSendResult,
  ): Promise<void> {
    // A new contact may have replaced the interaction while the message was being sent.
    const receiver = isNewMessageId(id)
      ? await this.interactionsQuery.findByPhone(message.clientNumber.phone ?? '')
      : this.interactionsQuery.getEntity(this.interactionsQuery.getCurrentId(id));
    if (!receiver) return;
    await this.interactionsService.updateInteraction(mapToInteraction(receiver, message, result));
  }

  private async addRequest(
    message: CommunicationMessageInterface,
    result: MessageSendResult,
  ): Promise<void> {
    const user = await firstValueFrom(this.usersQuery.selectCurrentUser());
    // If the users couldn't be loaded, the realtime event will add the message to the history.
    if (!user) return;
    const context = { user, businessNumbersCount: this.businessNumbersQuery.getCount() };
    this.communicationsService.upsertRequest(mapToRequest(message, result, context));
  }
}
