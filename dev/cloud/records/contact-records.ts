import { type Contact, phonesOf } from '../scenario/contacts.ts';
import { type Communication, participantsOf } from '../scenario/journal.ts';
import { type Scenario } from '../scenario/scenario.ts';
import { type User } from '../scenario/users.ts';
import { lastEventOf, lastRequestOf, toRequestRecord } from './interaction-records.ts';

const PHONE_RECORD = 1;
const EMAIL_RECORD = 2;

const toLastRequest = (scenario: Scenario, contact: Contact) => {
  const request = lastRequestOf(scenario, contact);
  return request && toRequestRecord(scenario, request, lastEventOf(request));
};

/**
 * Returns the time of each user's last call or message in `entries`, which must be sorted from the
 * oldest to the newest. The keys are user guids.
 */
export function toRecentAgents(entries: readonly Communication[]): Record<string, string> {
  const times = entries.flatMap((entry) =>
    participantsOf(entry).map((guid) => [guid, entry.at.toISOString()]),
  );
  return Object.fromEntries(times); // Later entries overwrite the times of earlier ones.
}

/** Converts a contact to the format used in REST responses. */
export function toContactRecord(scenario: Scenario, contact: Contact) {
  const { externalContacts } = contact;
  const latest = externalContacts.at(-1);
  return {
    contactId: contact.id,
    ...(contact.isDeleted && { state: 'deleted' }),
    created: contact.createdAt.toISOString(),
    firstName: contact.firstName,
    lastName: contact.lastName,
    channels: contact.channels.map(({ id, ...channel }) => ({ channelId: id, ...channel })),
    comment: contact.comment,
    isAutomatic: contact.isAutomatic,
    recentAgents: toRecentAgents(
      phonesOf(contact)
        .flatMap((phone) => scenario.journal.withClient(phone))
        .sort((a, b) => a.at.getTime() - b.at.getTime()),
    ),
    ...(latest && { latestResolvedExternalContact: { fullName: latest.fullName } }),
    resolvedExternalContacts: externalContacts.map(({ system, fullName, link, connectedAt }) => ({
      system: system.toLowerCase(),
      fullName,
      link,
      integrationCommitedDate: connectedAt.toISOString(),
    })),
    actualInteraction: toLastRequest(scenario, contact),
  };
}

/** Converts a colleague to a contact record. Includes the colleague's last call with the viewer. */
export function toColleagueRecord(scenario: Scenario, colleague: User, viewer: User) {
  const calls = scenario.journal.betweenColleagues(colleague.guid, viewer.guid);
  const last = calls.at(-1);
  return {
    contactId: colleague.guid,
    userGuid: colleague.guid,
    state: 'internal',
    created: colleague.createdAt.toISOString(),
    firstName: colleague.firstName,
    lastName: colleague.lastName,
    channels: [],
    comment: null,
    isAutomatic: false,
    recentAgents: toRecentAgents(calls),
    resolvedExternalContacts: [],
    actualInteraction: last && toRequestRecord(scenario, last, lastEventOf(last)),
  };
}

/** Converts a contact to the format used in realtime events. */
export function toContactEventRecord(scenario: Scenario, contact: Contact) {
  return {
    ContactId: contact.id,
    Name: contact.firstName,
    Surname: contact.lastName,
    Comment: contact.comment,
    ContactRecords: contact.channels.map(({ id, phone, email, labels }) => ({
      Type: phone ? PHONE_RECORD : EMAIL_RECORD,
      RecordId: id,
      Value: phone ?? email,
      Labels: labels,
    })),
    isAutomatic: contact.isAutomatic,
    actualInteraction: toLastRequest(scenario, contact),
  };
}
