import { HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { sendOrFindAfterLostAnswer } from '@core/http/lost-answer.model';
import { ContactCommentMaxLength } from '@core/limits/text-limits.model';
import { readOnChange } from '@core/store/read-on-change';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { fileNameFromHeaders } from '@core/utils/response-utils.model';
import { filterTruthy } from '@core/utils/stream-operators.model';
import { firstValueFrom, map, merge, timer } from 'rxjs';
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
  mapImportError,
} from './contacts-import.model';
import type { Interaction, InteractionChannel } from './interaction.model';
import { InteractionsActualizer } from './interactions-actualizer';
import { InteractionsInternalService } from './interactions-internal.service';
import { InteractionsMapperService } from './interactions-mapper.service';
import { InteractionsService } from './interactions.service';
import { InteractionsStore } from './interactions.store';
import {
  isPlaceholderId,
  NEW_CONTACT_ID,
  toTemporaryChannelId,
} from './placeholder-interaction.model';

const EVENT_WAIT_MS = 2000;

export type ContactsExportResult = { ok: boolean; blob?: Blob; attachmentFileName?: string };

/**
 * Marks a client's field while the field is being saved. Call `unmark` afterwards, and `markError`
 * if the field couldn't be saved.
 */
type ProcessingMark = { unmark(): void; markError(): void };

type ContactChange<Answer> = {
  send: () => Promise<Answer>;
  getChanges: (answer: Answer) => ContactChangeSet | undefined;
  mark?: ProcessingMark;
  /**
   * Whether the change saves a phone number. If another client has this number, a
   * `ContactDuplicatedError` is thrown.
   */
  savesPhoneNumber?: boolean;
  onFailure?: () => void;
};

/** Used if the response was lost, but a realtime event has already updated the store. */
const emptyAnswer: ContactOperationAnswer = {};
const getContactChanges = ({ data }: ContactOperationAnswer) => data;
const getChannelChanges = ({ data }: ChannelOperationAnswer) => data?.contactOperationEvent;

/** Saves changes to clients in the backend and the store. Also imports and exports clients. */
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
      return await this.sendChange('updatePhoneNumber', {
        send: () => this.contactsApiService.patchChannel(contactId, channel),
        getChanges: getChannelChanges,
        mark,
        savesPhoneNumber: true,
        onFailure: () => mark.markError(),
      });
    } catch (duplicateError) {
      // The backend has kept the previous number, so the store must contain this number too.
      this.interactionsService.updateChannel(contactId, channelId, { phone: previousPhone });
      throw duplicateError;
    }
  }

  async deletePhoneNumber(contactId: string, channelId: string): Promise<void> {
    const mark = this.markAsProcessing(contactId, 'phones', [channelId]);
    await this.sendChange('deletePhoneNumber', {
      send: () => this.contactsApiService.deleteChannel(contactId, channelId),
      getChanges: getChannelChanges,
      mark,
    });
  }

  async addPhoneNumber(
    contactId: string,
    channel: InteractionChannel,
  ): Promise<ChannelOperationAnswer | null> {
    if (!contactId || !channel.phone) return null;
    return this.sendChange('addPhoneNumber', {
      send: () => this.contactsApiService.addChannel(contactId, channel),
      getChanges: getChannelChanges,
      savesPhoneNumber: true,
    });
  }

  /** On failure, shows a toast and returns false. */
  saveEmail(contactId: string, channel: InteractionChannel): Promise<boolean> {
    return channel.channelId
      ? this.changeEmail(contactId, channel)
      : this.addEmail(contactId, channel);
  }

  private async changeEmail(contactId: string, channel: InteractionChannel): Promise<boolean> {
    const mark = this.markAsProcessing(contactId, 'email');
    const answer = await this.sendChange('saveEmail', {
      send: () => this.contactsApiService.patchChannel(contactId, channel),
      getChanges: getChannelChanges,
      mark,
      onFailure: () => mark.markError(),
    });
    return answer !== null;
  }

  /** Shows the new e-mail address immediately, and removes it again if it can't be saved. */
  private async addEmail(contactId: string, channel: InteractionChannel): Promise<boolean> {
    const { email = '' } = channel;
    const temporaryId = toTemporaryChannelId(email);
    const mark = this.markAsProcessing(contactId, 'email');
    this.interactionsService.addEmail(contactId, temporaryId, email);
    const answer = await this.sendChange('saveEmail', {
      send: () => this.contactsApiService.addChannel(contactId, channel),
      getChanges: getChannelChanges,
      mark,
      onFailure: () => {
        this.interactionsService.removeChannel(contactId, temporaryId);
        mark.markError();
      },
    });
    return answer !== null;
  }

  async deleteEmail(contactId: string, channelId: string): Promise<void> {
    const mark = this.markAsProcessing(contactId, 'email');
    await this.sendChange('deleteEmail', {
      send: () => this.contactsApiService.deleteChannel(contactId, channelId),
      getChanges: getChannelChanges,
      mark,
    });
  }

  /**
   * Saves a new client, and opens the client if the user hasn't opened something else in the
   * meantime.
   */
  async createContact(
    firstName: string,
    lastName: string,
    phone: string,
  ): Promise<Interaction | null> {
    if (!firstName && !lastName && !phone) return null;
    const previousActiveId = this.interactionsStore.getActiveId();
    const previousSelectedId = this.internal.getLastSelectedId();
    const mark = this.markAsProcessing(NEW_CONTACT_ID, 'newClient');
    const answer = await this.sendChange('createContact', {
      send: () => this.contactsApiService.createContact(firstName, lastName, phone),
      getChanges: getContactChanges,
      mark,
      savesPhoneNumber: true,
    });
    if (!answer) return null;
    const contact = this.interactionsMapper.mapFromCreateContact(answer);
    const hasUserOpenedOtherClient =
      this.interactionsStore.getActiveId() !== previousActiveId ||
      this.internal.getLastSelectedId() !== previousSelectedId;
    this.internal.cancelNewContact();
    if (!hasUserOpenedOtherClient) await this.internal.setActive(contact.id);
    return contact;
  }

  async deleteContact(contactId: string): Promise<void> {
    if (isPlaceholderId(contactId)) return this.internal.cancelNewContact();
    await this.sendChange('deleteContact', {
      send: () => this.contactsApiService.deleteContact(contactId),
      getChanges: getContactChanges,
    });
  }

  /**
   * Saves a client's name. An undefined part of the name stays unchanged, and an empty part is
   * deleted. On failure, shows a toast and returns false.
   */
  async updateName(contactId: string, firstName?: string, lastName?: string): Promise<boolean> {
    if (!contactId || (firstName === undefined && lastName === undefined)) return true;
    return this.saveField('updateName', contactId, 'name', { firstName, lastName });
  }

  /**
   * Saves a comment, or deletes the comment if `text` is empty. On failure, shows a toast and
   * returns false.
   */
  async updateComment(contactId: string, text: string): Promise<boolean> {
    if (!text) return this.deleteComment(contactId);
    if (text.length > ContactCommentMaxLength) {
      throw new Error(`Comment max length is ${ContactCommentMaxLength} symbols`);
    }
    return this.saveField('updateComment', contactId, 'comment', { comment: text.trim() });
  }

  async deleteComment(contactId: string): Promise<boolean> {
    return this.saveField('deleteComment', contactId, 'comment', { comment: null });
  }

  /**
   * Marks a field that couldn't be saved. The mark reopens the field's editor with the typed text.
   */
  markError(contactId: string, field: ContactField): void {
    this.interactionsService.updateContactProcessingState(contactId, field, 'error');
  }

  /** Removes the error mark. A field's editor stays open as long as the field has this mark. */
  forgetError(contactId: string, field: ContactField): void {
    this.interactionsService.updateContactProcessingState(contactId, field, 'error', false);
  }

  /**
   * Imports clients from a CSV file. On failure, the result describes the error. A file with more
   * clients than the account allows is refused. With `force`, as many clients as possible are
   * imported.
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
      return mapImportError(error);
    }
  }

  /** `tag` is the `xTag` from the result of the import. Returns null on failure. */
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

  /** Loads the clients that have changed, and removes deleted clients from the store. */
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

  private async saveField(
    methodName: string,
    contactId: string,
    field: 'name' | 'comment',
    newValues: ContactPatch,
  ): Promise<boolean> {
    const sendValues = () => this.contactsApiService.patchContact(contactId, newValues);
    const findSavedValues = async (): Promise<ContactOperationAnswer | false> => {
      const isSaved = await this.waitUntilSaved(contactId, newValues);
      return isSaved ? emptyAnswer : false;
    };
    const isDeletion = newValues.comment === null;
    const mark = this.markAsProcessing(contactId, field);
    const answer = await this.sendChange(methodName, {
      send: () => sendOrFindAfterLostAnswer(sendValues, findSavedValues),
      getChanges: getContactChanges,
      mark,
      onFailure: () => {
        // The error mark reopens the editor, but a failed deletion has no text to edit.
        if (!isDeletion) mark.markError();
      },
    });
    return answer !== null;
  }

  /**
   * If the response to a change was lost, the backend may still have saved the change. Waits for
   * the realtime event about the change, and returns false after a timeout.
   */
  private waitUntilSaved(contactId: string, newValues: ContactPatch): Promise<boolean> {
    const isSaved$ = readOnChange(this.interactionsStore.changesOf(contactId), () =>
      areValuesSaved(this.interactionsStore.getEntity(contactId), newValues),
    );
    const success$ = isSaved$.pipe(filterTruthy());
    const timeout$ = timer(EVENT_WAIT_MS).pipe(map(() => false));
    return firstValueFrom(merge(success$, timeout$));
  }

  /** Sends a change and writes the response to the store. On failure, shows a toast. */
  private async sendChange<Answer>(
    methodName: string,
    { send, getChanges, mark, savesPhoneNumber, onFailure }: ContactChange<Answer>,
  ): Promise<Answer | null> {
    try {
      return await this.interactionsStore.sendAndWrite(send, (answer) =>
        this.actualizer.actualizeStateFromApiResponse(getChanges(answer)),
      );
    } catch (error) {
      console.error(`[ContactsController.${methodName}]:`, toLoggedError(error));
      const isConflict = error instanceof HttpErrorResponse && error.status === 409;
      if (savesPhoneNumber && isConflict) throw new ContactDuplicatedError(error.error);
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
    const setMark = (kind: 'processing' | 'error', isMarked: boolean) =>
      this.interactionsService.updateContactProcessingState(
        contactId,
        field,
        kind,
        isMarked,
        channelIds,
      );
    setMark('processing', true);
    setMark('error', false);
    return {
      unmark: () => setMark('processing', false),
      markError: () => {
        // An error mark reopens the field's editor, and only the open client has editors.
        const canReopenEditor = this.interactionsStore.getActiveId() === contactId;
        if (canReopenEditor) setMark('error', true);
      },
    };
  }
}

function areValuesSaved(
  contact: Interaction | undefined,
  { firstName, lastName, comment }: ContactPatch,
): boolean {
  return (
    isTextSaved(contact?.first_name, firstName) &&
    isTextSaved(contact?.last_name, lastName) &&
    isTextSaved(contact?.comment, comment)
  );
}

/** Whether `newText` is now stored. If `newText` is undefined, there was nothing to save. */
function isTextSaved(
  storedText: string | null | undefined,
  newText: string | null | undefined,
): boolean {
  return newText === undefined || (newText ?? '') === (storedText ?? '');
}
