import { isSamePhone, isValidPhone, normalizePhone } from '@core/utils/phone-utils.model';
import { getInteractionDisplayName } from '@data/interactions/interaction-rules.model';
import type { Interaction } from '@data/interactions/interaction.model';
import type { User } from '@data/users/user.model';
import type { InfoContact, InfoParty } from './call-message.model';
import type { CallParty, CallPartyCrmRecord, CallTarget } from './webphone-call.model';

type PartyRecords = Pick<CallParty, 'crmContacts' | 'interactions'>;

/**
 * Returns the name from the CRM system, or else from the interaction. Never returns a phone number.
 */
function toDisplayName({ crmContacts: [contact], interactions: [interaction] }: PartyRecords) {
  if (contact?.displayName) return contact.displayName;
  const withPhone = false;
  return (interaction && getInteractionDisplayName(interaction, withPhone)) || undefined;
}

const toTime = ({ integrationEnabledDate }: InfoContact) =>
  integrationEnabledDate ? Date.parse(integrationEnabledDate) : 0;

export function toCrmContacts({ contacts }: InfoParty): CallPartyCrmRecord[] {
  return contacts
    .toSorted((a, b) => toTime(b) - toTime(a))
    .map(({ crm, fullname, properties, integrationEnabledDate }) => ({
      system: crm,
      displayName: fullname,
      link: properties?.link,
      date: integrationEnabledDate,
    }));
}

/** Combines the platform's data about a party with the matching user and interactions. */
export function createCallParty(
  info: InfoParty,
  startedParty: Pick<CallParty, 'number' | 'validated'> | null,
  interactions: readonly Interaction[],
  user: User | undefined,
): CallParty {
  const crmContacts = toCrmContacts(info);
  const isStartedParty = !!startedParty && isSamePhone(startedParty.number, info.party);
  return {
    number: isValidPhone(info.party) ? normalizePhone(info.party) : (user?.extension ?? info.party),
    displayName: toDisplayName({ crmContacts, interactions }),
    user,
    interactions,
    crmContacts,
    integrations: crmContacts.map(({ system, link }) => ({ name: system, link })),
    role: info.crole,
    validated: isStartedParty && startedParty.validated,
  };
}

/**
 * Replaces each party's copy of the interaction with the updated one. Parties without a copy are
 * returned unchanged.
 */
export const replacePartyInteraction = (
  parties: readonly CallParty[],
  interaction: Interaction,
  getCurrentId: (id: string) => string,
): CallParty[] =>
  parties.map((party) => {
    const otherInteractions = party.interactions.filter(
      ({ id }) => getCurrentId(id) !== interaction.id,
    );
    if (otherInteractions.length === party.interactions.length) return party;
    const interactions = [...otherInteractions, interaction];
    return { ...party, interactions, displayName: toDisplayName({ ...party, interactions }) };
  });

/** Creates the entry that represents the user in the party list of a conference. */
export const createTargetParty = (
  { number, displayName }: CallTarget,
  user: User | undefined,
): CallParty => ({
  number,
  displayName,
  user,
  interactions: [],
  integrations: [],
  crmContacts: [],
  validated: false,
});
