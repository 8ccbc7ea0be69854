import { inject, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { FileLoader } from '@core/utils/file-loader.service';
import { filterDefined } from '@core/utils/stream-operators.model';
import { firstValueFrom, take, takeUntil, timer } from 'rxjs';
import { CommunicationsService } from '../communications/communications.service';
import type { Interaction } from '../interactions/interaction.model';
import { InteractionsQuery } from '../interactions/interactions.query';
import { InteractionsService } from '../interactions/interactions.service';
import { isPlaceholderId } from '../interactions/placeholder-interaction.model';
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

  /**
   * Expects the open interaction, if there is one. Throws only if the message was not sent, which
   * the caller shows.
   */
  send(
    message: CommunicationMessageInterface,
    interaction?: Interaction,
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
    interaction: Interaction | undefined,
  ): Promise<MessageSendResult> {
    const activeId = this.interactionsQuery.getActiveId();
    const hasStayed = () => this.interactionsQuery.getActiveId() === activeId;
    const result = await this.messagesApiService.sendMessage(message);
    const steps = [
      () => interaction && this.updateInteraction(message, result, interaction, hasStayed()),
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
    if (!interaction || isPlaceholderId(interaction.id)) this.openNewClient(result, hasStayed);
    return result;
  }

  private async updateInteraction(
    message: CommunicationMessageInterface,
    result: MessageSendResult,
    interaction: Interaction,
    forceActive: boolean,
  ): Promise<void> {
    // A new contact may have replaced the interaction meanwhile.
    const current =
      this.interactionsQuery.getEntity(interaction.id) ??
      (await this.interactionsQuery.findByPhone(result.destinationPhoneNumbers[0] ?? ''));
    if (!current) return;
    // The user may have begun the next message.
    const isDraftSent = current.draft && current.draft === interaction.draft;
    if (isDraftSent) this.interactionsService.updateDraft(current.id, null);
    const updated = mapToInteraction(current, message, result);
    await this.interactionsService.updateInteraction(updated, { forceActive });
  }

  private async addRequest(
    message: CommunicationMessageInterface,
    result: MessageSendResult,
  ): Promise<void> {
    const user = await firstValueFrom(this.usersQuery.current$);
    this.communicationsService.upsertRequest(mapToRequest(message, result, user));
  }

  /**
   * Opens the contact that the backend creates for the number, unless the user has opened something
   * else.
   */
  private openNewClient(
    { destinationPhoneNumbers: [number] }: MessageSendResult,
    hasStayed: () => boolean,
  ): void {
    if (!number) return;
    this.interactionsQuery
      .selectByPhone(number)
      .pipe(filterDefined(), take(1), takeUntil(timer(NEW_CLIENT_WAIT_MS)))
      .subscribe(({ id }) => {
        if (hasStayed()) void this.interactionsService.setActive(id);
      });
  }
}
