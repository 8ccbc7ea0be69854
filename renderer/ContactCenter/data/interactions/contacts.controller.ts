import { HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { sendOrFind } from '@core/http/lost-answer.model';
import { ContactCommentMaxLength } from '@core/limits/text-limits.model';
import { selectValue } from '@core/store/select-value';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { fileNameFromHeaders } from '@core/utils/response-utils.model';
import { filter, firstValueFrom, map, merge, timer } from 'rxjs';
import { ContactDuplicatedError } from './contact-duplicated-error.model';
import type { ContactField } from './contact-marks.model';
import { type ContactPatch, ContactsApiService } from './contacts-api.service';
import type {
  ChannelOperationAnswer,
  ContactChangeSet,
  ContactOperationAnswer,
} from './contacts-api.model';
import {
  type ContactsImportResult,
  mapImportAnswer,
  mapImportRefusal,
} from './contacts-import.model';
import type { Interaction, InteractionChannel } from './interaction.model';
import { InteractionsActualizer } from './interactions-actualizer';
import { InteractionsInternalService } from './interactions-internal.service';
import { InteractionsMapperService } from './interactions-mapper.service';
import { InteractionsService } from './interactions.service';
import { InteractionsStore } from './interactions.store';
import { isPlaceholderId, NEW_CONTACT_ID } from './placeholder-interaction.model';

const EVENT_WAIT_MS = 2000;

export type ContactsExportResult = { ok: boolean; blob?: Blob; attachmentFileName?: string };

/** Marks a field of a client whose change runs or has failed. */
type ProcessingMark = { unmark(): void; markError(): unknown };

type ContactChange<Answer> = {
  send: () => Promise<Answer>;
  getChanges: (answer: Answer) => ContactChangeSet | undefined;
  mark?: ProcessingMark;
  /**
   * Whether a number is saved, which throws a `ContactDuplicatedError` if another client has it.
   */
  hasNumber?: boolean;
  onFailure?: () => void;
};

const getContactChanges = ({ data }: ContactOperationAnswer) => data;
const getChannelChanges = ({ data }: ChannelOperationAnswer) => data?.contactOperationEvent;

/** Changes, imports and exports clients. */
@Service()
export class ContactsController {
  private readonly contactsApiService = inject(ContactsApiService);
  private readonly interactionsStore = inject(InteractionsStore);
  private readonly interactionsService = inject(InteractionsService);
  private readonly interactionsMapper = inject(InteractionsMapperService);
  private readonly actualizer = inject(InteractionsActualizer);
  private readonly internal = inject(InteractionsInternalService);
  private readonly toast = inject(ToastNotificationsService);

  async updatePhoneNumber(
    contactId: string,
    channel: InteractionChannel,
    previousPhone?: string,
  ): Promise<ChannelOperationAnswer | null> {
    const { channelId, phone } = channel;
    if (!channelId) return null;
    if (!phone) {
      console.warn('updatePhoneNumber(): is not a phone channel');
      return null;
    }
    const mark = this.markAsProcessing(contactId, 'phones', [channelId]);
    try {
      return await this.change('updatePhoneNumber', {
        send: () => this.contactsApiService.patchChannel(contactId, channel),
        getChanges: getChannelChanges,
        mark,
        hasNumber: true,
        onFailure: () => mark.markError(),
      });
    } catch (conflict) {
      // The screen may already show the new number.
      this.interactionsService.updateChannel(contactId, channelId, { phone: previousPhone });
      throw conflict;
    }
  }

  async deletePhoneNumber(contactId: string, channelId: string): Promise<void> {
    await this.change('deletePhoneNumber', {
      send: () => this.contactsApiService.deleteChannel(contactId, channelId),
      getChanges: getChannelChanges,
      mark: this.markAsProcessing(contactId, 'phones', [channelId]),
    });
  }

  async addPhoneNumber(
    contactId: string,
    channel: InteractionChannel,
  ): Promise<ChannelOperationAnswer | null> {
    if (!contactId || !channel.phone) return null;
    return this.change('addPhoneNumber', {
      send: () => this.contactsApiService.addChannel(contactId, channel),
      getChanges: getChannelChanges,
      hasNumber: true,
    });
  }

  /** Shows a new address at once, and removes it again if it can't be saved. */
  async saveEmail(contactId: string, channel: InteractionChannel): Promise<void> {
    const { channelId, email = '' } = channel;
    const mark = this.markAsProcessing(contactId, 'email');
    const temporaryId = `temp-${email}`;
    if (!channelId) this.interactionsService.addEmail(contactId, temporaryId, email);
    await this.change('saveEmail', {
      send: () =>
        channelId
          ? this.contactsApiService.patchChannel(contactId, channel)
          : this.contactsApiService.addChannel(contactId, channel),
      getChanges: getChannelChanges,
      mark,
      onFailure: () => {
        if (channelId) mark.markError();
        else this.interactionsService.removeChannel(contactId, temporaryId);
      },
    });
  }

  async deleteEmail(contactId: string, channelId: string): Promise<void> {
    await this.change('deleteEmail', {
      send: () => this.contactsApiService.deleteChannel(contactId, channelId),
      getChanges: getChannelChanges,
      mark: this.markAsProcessing(contactId, 'email'),
    });
  }

  /** Opens the new client unless the user has opened something else meanwhile. */
  async createContact(
    firstName: string,
    lastName: string,
    phone: string,
  ): Promise<Interaction | null> {
    if (!firstName && !lastName && !phone) return null;
    const activeId = this.interactionsStore.getActiveId();
    const wantedId = this.internal.getWantedId();
    const answer = await this.change('createContact', {
      send: () => this.contactsApiService.createContact(firstName, lastName, phone),
      getChanges: getContactChanges,
      mark: this.markAsProcessing(NEW_CONTACT_ID, 'newClient'),
      hasNumber: true,
    });
    if (!answer) return null;
    const contact = this.interactionsMapper.mapFromCreateContact(answer);
    const hasStayed =
      this.interactionsStore.getActiveId() === activeId && this.internal.getWantedId() === wantedId;
    this.internal.cancelNewContact();
    if (hasStayed) await this.internal.setActive(contact.id);
    return contact;
  }

  async deleteContact(contactId: string): Promise<void> {
    if (isPlaceholderId(contactId)) return this.internal.cancelNewContact();
    await this.change('deleteContact', {
      send: () => this.contactsApiService.deleteContact(contactId),
      getChanges: getContactChanges,
    });
  }

  /**
   * Leaves out names that are undefined, and deletes empty ones. Returns whether the name was saved. A
   * failure has been shown.
   */
  async updateName(contactId: string, firstName?: string, lastName?: string): Promise<boolean> {
    if (!contactId || (firstName === undefined && lastName === undefined)) return true;
    return this.patch('updateName', contactId, 'name', { firstName, lastName });
  }

  /** Returns whether the comment was saved. A failure has been shown. */
  async updateComment(contactId: string, text: string): Promise<boolean> {
    if (!text) return this.deleteComment(contactId);
    if (text.length > ContactCommentMaxLength) {
      throw new Error(`Comment max length is ${ContactCommentMaxLength} symbols`);
    }
    return this.patch('updateComment', contactId, 'comment', { comment: text.trim() });
  }

  async deleteComment(contactId: string): Promise<boolean> {
    return this.patch('deleteComment', contactId, 'comment', { comment: null });
  }

  /** Opens the editor again with what was typed. */
  markError(contactId: string, field: ContactField): void {
    this.interactionsService.updateContactProcessingState(contactId, field, 'error');
  }

  /** Ends the error mark, which keeps the editor open. */
  forgetError(contactId: string, field: ContactField): void {
    this.interactionsService.updateContactProcessingState(contactId, field, 'error', false);
  }

  /**
   * Returns the result, also of a refusal. `force` imports as many clients as the account allows.
   */
  async importContacts(
    file: File,
    force = false,
    signal?: AbortSignal,
  ): Promise<ContactsImportResult> {
    try {
      const answer = await this.contactsApiService.importContacts(file, force, signal);
      const result = mapImportAnswer(answer);
      void this.interactionsService.refresh();
      return result;
    } catch (error) {
      if (!signal?.aborted) {
        console.error('[ContactsController.importContacts]:', toLoggedError(error));
      }
      return mapImportRefusal(error);
    }
  }

  /** Returns null after a failure. */
  async undoImportContacts(tag: string): Promise<unknown> {
    if (!tag) return null;
    try {
      const answer = await this.contactsApiService.undoImportContacts(tag);
      void this.reloadClients();
      return answer;
    } catch (error) {
      console.error('[ContactsController.undoImportContacts]:', toLoggedError(error));
      return null;
    }
  }

  /** Loads the clients again, which also removes the deleted ones. */
  private async reloadClients(): Promise<void> {
    await this.interactionsService.refresh();
    await this.interactionsService.load({ tab: 'Clients' });
  }

  async exportContacts(): Promise<ContactsExportResult> {
    try {
      const { body, headers } = await this.contactsApiService.exportContacts();
      if (!body) return { ok: false };
      return {
        ok: true,
        blob: new Blob([body], { type: 'text/csv' }),
        attachmentFileName: fileNameFromHeaders(headers, 'export_contacts.csv'),
      };
    } catch (error) {
      console.error('[ContactsController.exportContacts]:', toLoggedError(error));
      return { ok: false };
    }
  }

  private async patch(
    tag: string,
    contactId: string,
    field: 'name' | 'comment',
    body: ContactPatch,
  ): Promise<boolean> {
    const mark = this.markAsProcessing(contactId, field);
    const answer = await this.change(tag, {
      send: () =>
        sendOrFind(
          () => this.contactsApiService.patchContact(contactId, body),
          async () => (await this.waitUntilStored(contactId, body)) && {},
        ),
      getChanges: getContactChanges,
      mark,
      // The mark opens the editor again, which a deletion doesn't need.
      onFailure: () => body.comment !== null && mark.markError(),
    });
    return answer !== null;
  }

  /** The event of a change comes also where its answer is lost, and sometimes just after the failure. */
  private waitUntilStored(contactId: string, body: ContactPatch): Promise<boolean> {
    const isStored$ = selectValue(this.interactionsStore.changesOf(contactId), () =>
      this.isStored(contactId, body),
    );
    const isOver$ = timer(EVENT_WAIT_MS).pipe(map(() => false));
    return firstValueFrom(merge(isStored$.pipe(filter(Boolean)), isOver$));
  }

  private isStored(contactId: string, { firstName, lastName, comment }: ContactPatch): boolean {
    const stored = this.interactionsStore.getEntity(contactId);
    const isSame = (text: string | null | undefined, known: string | null | undefined) =>
      text === undefined || (text ?? '') === (known ?? '');
    return (
      isSame(firstName, stored?.first_name) &&
      isSame(lastName, stored?.last_name) &&
      isSame(comment, stored?.comment)
    );
  }

  /** Returns null after a failure, which has been shown. */
  private async change<Answer>(
    tag: string,
    { send, getChanges, mark, hasNumber, onFailure }: ContactChange<Answer>,
  ): Promise<Answer | null> {
    try {
      return await this.interactionsStore.ask(send, (answer) =>
        this.actualizer.actualizeStateFromApiResponse(getChanges(answer)),
      );
    } catch (error) {
      console.error(`[ContactsController.${tag}]:`, toLoggedError(error));
      if (hasNumber && error instanceof HttpErrorResponse && error.status === 409) {
        throw new ContactDuplicatedError(error.error);
      }
      this.toast.openDefaultChangesError();
      onFailure?.();
      return null;
    } finally {
      mark?.unmark();
    }
  }

  private markAsProcessing(
    contactId: string,
    field: ContactField,
    channelIds?: string[],
  ): ProcessingMark {
    const mark = (kind: 'processing' | 'error', isMarked: boolean) =>
      this.interactionsService.updateContactProcessingState(
        contactId,
        field,
        kind,
        isMarked,
        channelIds,
      );
    mark('processing', true);
    mark('error', false);
    return {
      unmark: () => mark('processing', false),
      // Only who is open has an editor that could offer the text again.
      markError: () => this.interactionsStore.getActiveId() === contactId && mark('error', true),
    };
  }
}
