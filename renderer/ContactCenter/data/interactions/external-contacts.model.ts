/*
 * Converts contacts from external CRM systems into the form that interactions store. There are two
 * sources: `mapExternalContacts` converts the list in an API answer, while
 * `resolveExternalContacts` merges the contacts of a realtime event into those a client already
 * has. Both use the same helpers for the system's name, the link and the date, and both throw if a
 * system is unknown.
 */
import type { CrmSystem } from '@core/config/crm-system.model';
import type { ContactApiModel } from './contacts-api.model';
import type { CrmResolvedContact } from '@core/realtime/interaction-event.model';
import type { ExternalContact, Interaction } from './interaction.model';

/**
 * The keys must be lower case, because `findExternalSystem` converts a name to lower case before
 * the lookup.
 */
const externalSystems: Record<string, { system: CrmSystem; systemDisplayName: string }> = {
  hubspot: { system: 'HubSpot', systemDisplayName: 'HubSpot' },
  salesforce: { system: 'SalesForce', systemDisplayName: 'Salesforce' },
  zoho: { system: 'Zoho', systemDisplayName: 'Zoho' },
};

export function mapExternalContacts(
  contacts: ContactApiModel['resolvedExternalContacts'],
): ExternalContact[] | undefined {
  if (!contacts?.length) return undefined;
  return contacts.map(({ system, fullName, link, integrationCommitedDate }) => ({
    ...findExternalSystem(system),
    fullName,
    link: toWebLink(link),
    integrationCommitedDate: toDate(integrationCommitedDate),
  }));
}

/**
 * Adds the CRM contacts from an event to the client, and removes previous contacts from the same
 * CRM system. The newest CRM contact provides the `externalName`.
 */
export function resolveExternalContacts(
  currentContacts: ExternalContact[] = [],
  eventContacts: CrmResolvedContact[] = [],
): Pick<Interaction, 'externalContacts' | 'externalName' | 'hasExternalContacts'> {
  // The filter must run before the mapping, since `self` isn't a known system and would make
  // `findExternalSystem` throw.
  const newContacts = eventContacts.filter(isFromCrm).map(mapEventContact);
  const updatedSystems = new Set(newContacts.map(({ system }) => system));
  // If the client has contacts from systems A and B, and the event brings one from A, the old A
  // contact is dropped and B stays.
  const remainingContacts = currentContacts.filter(({ system }) => !updatedSystems.has(system));
  const mergedContacts = [...newContacts, ...remainingContacts].sort(compareNewestFirst);
  const [newestContact] = mergedContacts;
  return {
    externalContacts: newestContact ? mergedContacts : undefined,
    externalName: newestContact?.fullName,
    hasExternalContacts: !!newestContact,
  };
}

function isFromCrm({ properties, system }: CrmResolvedContact): boolean {
  // A contact without `properties` is skipped entirely, so it doesn't replace a stored one from
  // its system.
  return !!properties && system.toLowerCase() !== 'self';
}

function mapEventContact(contact: CrmResolvedContact): ExternalContact {
  return {
    ...findExternalSystem(contact.system),
    fullName: contact.fullName,
    link: toWebLink(contact.properties?.link),
    integrationCommitedDate: toDate(contact.systemConnectedDate),
  };
}

/**
 * A contact without a date counts as 0, the start of 1970, and so sorts after those with later
 * dates.
 */
function compareNewestFirst(a: ExternalContact, b: ExternalContact): number {
  return Number(b.integrationCommitedDate ?? 0) - Number(a.integrationCommitedDate ?? 0);
}

function findExternalSystem(name: string) {
  const system = externalSystems[name.toLowerCase()];
  if (system) return system;
  throw new Error(`Can't convert crm type '${name}' - it is unknown external system type`);
}

/**
 * Returns the link if it starts with "http:" or "https:". The links come from external systems, and
 * a "javascript:" link could run code in this page.
 */
function toWebLink(link?: string): string | undefined {
  // `URL.parse` returns null for text that isn't an absolute URL, so such a link is dropped
  // without an exception.
  return link && /^https?:$/.test(URL.parse(link)?.protocol ?? '') ? link : undefined;
}

const toDate = (text?: string) => (text ? new Date(text) : undefined);
