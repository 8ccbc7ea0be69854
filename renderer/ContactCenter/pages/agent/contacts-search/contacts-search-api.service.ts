/*
 * Requests automatic contacts for a phone search from the contacts endpoint and maps the answer to
 * interactions. The abstract class is also the injection token that SearchStore asks for, so the
 * HTTP class has to be provided for it explicitly.
 */
import { inject, Service } from '@angular/core';
import { RestApiService } from '@core/http/rest-api.service';
import type { ContactsAnswer } from '@data/interactions/contacts-api.model';
import type { Interaction } from '@data/interactions/interaction.model';
import { InteractionsMapperService } from '@data/interactions/interactions-mapper.service';

/** The key of the contacts endpoint in the configuration. */
const contactsEndpoint = 'getContactsCcUrl';

export abstract class ContactsSearchApiService {
  /** Finds automatic contacts by part of their phone number. */
  abstract findAutoContacts(phone: string): Promise<Interaction[]>;
}

@Service({ autoProvided: false })
export class HttpContactsSearchApiService
  extends RestApiService
  implements ContactsSearchApiService
{
  protected readonly serviceLogName = 'ContactsSearchApiService';
  private readonly interactionsMapper = inject(InteractionsMapperService);

  /**
   * Nothing is caught here, so a rejected request ends up in SearchStore.load, which turns it into
   * the error state.
   */
  async findAutoContacts(phone: string): Promise<Interaction[]> {
    const answer = await this.send<ContactsAnswer>(
      'findAutoContacts',
      'GET',
      [contactsEndpoint, 'search', 'autocontacts'],
      { params: { phone } },
    );
    return this.interactionsMapper.mapFromApi(answer);
  }
}
