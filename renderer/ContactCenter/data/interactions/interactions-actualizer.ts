import { inject, Service } from '@angular/core';
import { transaction } from '@core/store/transaction';
import { createPhoneSearch } from './client-number.model';
import type { ContactChangeSet } from './contacts-api.model';
import { ContactsService } from './contacts.service';
import { getInteractionPhones } from './interaction-rules.model';
import type { Interaction } from './interaction.model';
import { InteractionsInternalService } from './interactions-internal.service';
import { InteractionsMapperService } from './interactions-mapper.service';
import { InteractionsService } from './interactions.service';
import { InteractionsStore } from './interactions.store';
import { mergeIntoSuccessor } from './synthetic-interaction.model';

export type InteractionsChange = {
  created?: readonly Interaction[];
  updated?: readonly Interaction[];
  deletedIds?: readonly string[];
};

/** Updates the `InteractionsStore` after the user or a colleague has changed contacts. */
@Service()
export class InteractionsActualizer {
  private readonly interactionsStore = inject(InteractionsStore);
  private readonly internal = inject(InteractionsInternalService);
  private readonly interactionsService = inject(InteractionsService);
  private readonly interactionsMapper = inject(InteractionsMapperService);
  private readonly contactsService = inject(ContactsService);

  actualize({ created = [], updated = [], deletedIds = [] }: InteractionsChange): void {
    transaction(() => {
      const savedClients = [...updated, ...created];
      const successorIds = new Set<string>();
      for (const id of deletedIds) {
        const successorId = this.replaceAutomaticContact(id, savedClients);
        if (successorId) successorIds.add(successorId);
      }
      for (const interaction of updated) {
        const isAlreadyUpdated = successorIds.has(interaction.id);
        if (isAlreadyUpdated) continue;
        this.internal.applyClientChange({ ...interaction, isAutomatic: false });
      }
      for (const interaction of created) {
        const isAlreadyAdded = !!this.interactionsStore.getEntity(interaction.id);
        if (!isAlreadyAdded) this.internal.upsert(interaction);
      }
      this.internal.removeDeleted(deletedIds);
    });
  }

  actualizeStateFromApiResponse(changes: ContactChangeSet | undefined): void {
    if (!changes) return;
    const created = this.interactionsMapper.mapContacts(changes.createdContacts);
    const updated = this.interactionsMapper.mapContacts(changes.updatedContacts);
    this.actualize({ created, updated, deletedIds: changes.deletedContactIds });
  }

  /**
   * Reloads the clients after an import. If an unsaved number is open, first searches for this
   * number, because the import may have created a client for it.
   */
  async actualizeOnImport(active?: Interaction): Promise<void> {
    const [unsavedPhone] = active?.isAutomatic ? getInteractionPhones(active) : [];
    if (unsavedPhone) await this.loadSavedClient(unsavedPhone);
    await this.interactionsService.refresh();
  }

  /** Searches the backend for a saved client with this number, and adds the client. */
  private loadSavedClient(phone: string): Promise<unknown> {
    return this.interactionsStore.sendAndWrite(
      () => this.contactsService.searchContact({ page: 1, pageSize: 1, phone }),
      ([contact]) => {
        if (contact && !contact.isAutomatic) this.internal.upsert(contact);
      },
    );
  }

  /**
   * When an automatic contact is deleted, replaces it with the saved client who has the same
   * number. Returns the saved client's id, or undefined if there is no such client.
   */
  private replaceAutomaticContact(
    deletedId: string,
    savedClients: readonly Interaction[],
  ): string | undefined {
    const deletedContact = this.interactionsStore.getEntity(deletedId);
    if (!deletedContact?.isAutomatic) return undefined;
    const hasDeletedNumber = createPhoneSearch(getInteractionPhones(deletedContact));
    const savedClient = savedClients.find(({ channels }) => hasDeletedNumber(channels));
    if (!savedClient) return undefined;
    const successor = {
      created: deletedContact.created,
      ...this.interactionsStore.getEntity(savedClient.id),
      ...savedClient,
    };
    const mergedSuccessor = mergeIntoSuccessor(deletedContact, successor);
    this.internal.replace(deletedId, { ...mergedSuccessor, isAutomatic: false });
    return savedClient.id;
  }
}
