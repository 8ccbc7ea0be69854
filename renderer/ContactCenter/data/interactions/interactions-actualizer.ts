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
import { succeedInteraction } from './synthetic-interaction.model';

export type InteractionsChange = {
  created?: readonly Interaction[];
  updated?: readonly Interaction[];
  deletedIds?: readonly string[];
};

/** Updates the `InteractionsStore` after this user or a colleague has changed contacts. */
@Service()
export class InteractionsActualizer {
  private readonly interactionsStore = inject(InteractionsStore);
  private readonly internal = inject(InteractionsInternalService);
  private readonly interactionsService = inject(InteractionsService);
  private readonly interactionsMapper = inject(InteractionsMapperService);
  private readonly contactsService = inject(ContactsService);

  actualize({ created = [], updated = [], deletedIds = [] }: InteractionsChange): void {
    transaction(() => {
      const successorIds = deletedIds.map((id) =>
        this.replaceAutomaticContact(id, [...updated, ...created]),
      );
      for (const interaction of updated) {
        if (successorIds.includes(interaction.id)) continue;
        this.internal.updateClient({ ...interaction, isAutomatic: false });
      }
      for (const interaction of created) {
        if (!this.interactionsStore.getEntity(interaction.id)) this.internal.upsert(interaction);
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
    const [phone] = active?.isAutomatic ? getInteractionPhones(active) : [];
    if (phone) {
      await this.interactionsStore.sendAndWrite(
        () => this.contactsService.searchContact({ page: 1, pageSize: 1, phone }),
        ([contact]) => {
          if (contact && !contact.isAutomatic) this.internal.upsert(contact);
        },
      );
    }
    await this.interactionsService.refresh();
  }

  /**
   * If `saved` contains a client with the number of the deleted automatic contact, replaces the
   * contact with this client. Returns the client's id.
   */
  private replaceAutomaticContact(
    deletedId: string,
    saved: readonly Interaction[],
  ): string | undefined {
    const deleted = this.interactionsStore.getEntity(deletedId);
    if (!deleted?.isAutomatic) return undefined;
    const hasItsNumber = createPhoneSearch(getInteractionPhones(deleted));
    const successor = saved.find(({ channels }) => hasItsNumber(channels));
    if (!successor) return undefined;
    const mergedSuccessor = {
      created: deleted.created,
      ...this.interactionsStore.getEntity(successor.id),
      ...successor,
    };
    this.internal.replace(deletedId, {
      ...succeedInteraction(mergedSuccessor, deleted),
      isAutomatic: false,
    });
    return successor.id;
  }
}
