import { inject, Service } from '@angular/core';
import { isSamePhone } from '@core/utils/phone-utils.model';
import { FileUploadService } from '../interactions/file-upload.service';
import { InteractionsQuery } from '../interactions/interactions.query';
import { InteractionsService } from '../interactions/interactions.service';
import { isNewMessageId } from '../interactions/placeholder-interaction.model';
import { createSyntheticInteraction } from '../interactions/synthetic-interaction.model';
import { type OutgoingMessage, removeMessageText } from './outgoing-message.model';

/**
 * Removes text and files from a client's message field when they are sent, and puts them back if
 * sending fails. This also works after the user has opened another client.
 */
@Service()
export class MessageFields {
  private readonly fileUploadService = inject(FileUploadService);
  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly interactionsService = inject(InteractionsService);

  /** Returns the id of the client in whose message field the message belongs. */
  findInteractionId({ interactionId, phone }: OutgoingMessage): string {
    if (!isNewMessageId(interactionId)) return interactionId;
    // All new messages share one message field. If the user is already writing to another number
    // there, this message belongs in the recipient's own conversation.
    const typedNumber = this.interactionsService.getDraft(interactionId)?.number ?? '';
    if (isSamePhone(typedNumber, phone)) return interactionId;
    const [client] = this.interactionsQuery.getAllByPhone(phone);
    return client ? client.id : createSyntheticInteraction(phone).id;
  }

  /**
   * Removes the message from its message field, but keeps text and files that the user has added in
   * the meantime. For a new message, also keeps the typed phone number.
   */
  removeMessage(message: OutgoingMessage): void {
    const id = this.findInteractionId(message);
    this.fileUploadService.removeFiles(id, message.files ?? []);
    const draft = this.interactionsService.getDraft(id);
    if (!draft) return;
    const remainingText = removeMessageText(draft.message, message.text);
    const isDraftNeeded = remainingText !== '' || isNewMessageId(id);
    const remainingDraft = isDraftNeeded ? { ...draft, message: remainingText } : null;
    this.interactionsService.updateDraft(id, remainingDraft);
  }

  /** Puts the message back at the start of its message field, in front of newer text and files. */
  putMessageBack(message: OutgoingMessage): void {
    const id = this.findInteractionId(message);
    this.fileUploadService.returnFiles(id, message.files ?? []);
    if (!message.text) return;
    const draft = this.interactionsService.getDraft(id);
    const fieldText = draft?.message ? `${message.text}\n${draft.message}` : message.text;
    this.interactionsService.updateDraft(id, {
      message: fieldText,
      number: draft?.number ?? '',
      date: new Date(),
    });
    const isListEntryMissing = !this.interactionsQuery.hasEntity(id);
    if (isListEntryMissing) void this.interactionsService.addEntriesForDrafts();
  }

  hasTextInField(message: OutgoingMessage): boolean {
    return !!this.interactionsService.getDraft(this.findInteractionId(message))?.message;
  }

  isFieldEmpty(message: OutgoingMessage): boolean {
    const id = this.findInteractionId(message);
    return !this.hasTextInField(message) && !this.fileUploadService.getContactCache(id);
  }
}
