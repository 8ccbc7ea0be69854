/*
 * Turns the numbers of a call into `CallParty` objects by passing matching users and interactions
 * to `createCallParty`. The methods that handle several parties first search the interactions, one
 * number after another, and then look up the users in parallel. Their results keep the order of
 * the given parties, and one failed lookup rejects the whole result.
 */
import { inject, Service } from '@angular/core';
import { isExtension, isSamePhone, isValidPhone } from '@core/utils/phone-utils.model';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import type { Interaction } from '@data/interactions/interaction.model';
import type { User } from '@data/users/user.model';
import { UsersQuery } from '@data/users/users.query';
import { firstValueFrom } from 'rxjs';
import type { InfoParty } from './call-message.model';
import { createCallParty } from './call-party.model';
import { isEchoNumber } from './call-rules.model';
import type { CallParty } from './webphone-call.model';

const isClientNumber = (number: string) => isValidPhone(number) && !isExtension(number);
const hasPhoneNumber = ({ channels = [] }: Interaction, number: string) =>
  channels.some(({ phone }) => phone && isSamePhone(phone, number));

/** Finds the users and interactions that match the parties of a call. */
@Service()
export class PartyHelper {
  private readonly usersQuery = inject(UsersQuery);
  private readonly interactionsQuery = inject(InteractionsQuery);

  /**
   * Looks up only the colleague with this number, so that the call can ring immediately.
   * `resolveSecondaryCallParties` looks up the client's interaction later.
   */
  async resolveBaseCallParty(
    startedParty: Pick<CallParty, 'number' | 'validated'>,
  ): Promise<CallParty | null> {
    const { number } = startedParty;
    const isSupervisionNumber = isEchoNumber(number);
    if (isSupervisionNumber) return null;
    const user = await this.getUser(number);
    const info = { party: number, contacts: [] };
    const interactions: Interaction[] = [];
    return createCallParty(info, startedParty, interactions, user);
  }

  async resolveSecondaryCallParties(
    startedParty: CallParty,
    parties: readonly CallParty[],
  ): Promise<CallParty[]> {
    const interactions = await this.findInteractionsByNumbers(parties.map(({ number }) => number));
    return Promise.all(
      parties.map(async ({ number, integrations, crmContacts }) => {
        const user = await this.getUser(number);
        const info = { party: number, contacts: [] };
        const party = createCallParty(info, startedParty, interactions, user);
        // The lookup above runs with empty `contacts`, so the party's earlier `integrations` and
        // `crmContacts` are spread last to replace whatever the new party has in these fields.
        return { ...party, integrations, crmContacts };
      }),
    );
  }

  async resolveCallParties(
    parties: readonly InfoParty[],
    startedParty: CallParty | null,
  ): Promise<CallParty[]> {
    const interactions = await this.findInteractionsByNumbers(parties.map(({ party }) => party));
    return Promise.all(
      parties.map(async (info) => {
        const number = info.party;
        // The search covered the numbers of all parties, so each party is given only the
        // interactions that contain its own number.
        const partyInteractions = interactions.filter((interaction) =>
          hasPhoneNumber(interaction, number),
        );
        const user = await this.getUser(number);
        return createCallParty(info, startedParty, partyInteractions, user);
      }),
    );
  }

  /**
   * An extension is searched by number, anything else as a user id. Only the first emitted value
   * is taken, so the result is a snapshot that doesn't follow later changes in the query.
   */
  private getUser(numberOrGuid: string): Promise<User | undefined> {
    const user$ = isExtension(numberOrGuid)
      ? this.usersQuery.selectByNumber(numberOrGuid)
      : this.usersQuery.selectEntity(numberOrGuid);
    return firstValueFrom(user$);
  }

  /**
   * Extensions and invalid numbers are skipped, and a number without a match adds nothing. The
   * result can therefore be shorter than `numbers` and must not be matched to it by index.
   */
  private async findInteractionsByNumbers(numbers: string[]): Promise<Interaction[]> {
    const interactions: Interaction[] = [];
    for (const number of numbers.filter(isClientNumber)) {
      // Look for a saved client first. While clients are loading, the list may have only an
      // automatic contact.
      const interaction =
        (await this.interactionsQuery.findClientWithLoading(number)) ??
        (await this.interactionsQuery.findByPhone(number));
      if (interaction) interactions.push(interaction);
    }
    return interactions;
  }
}
