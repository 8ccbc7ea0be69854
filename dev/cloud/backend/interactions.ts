import { json } from '../http/router.ts';
import { dateText, oneOf, optional, readQuery, wholeText } from '../http/shape.ts';
import { toColleagueRecord, toContactRecord } from '../records/contact-records.ts';
import { isUnanswered, lastRequestOf } from '../records/interaction-records.ts';
import { type Contact, phonesOf } from '../scenario/contacts.ts';
import { type Communication, participantsOf } from '../scenario/journal.ts';
import { mayRead, ownersOf, rightsOf } from '../scenario/rights.ts';
import { type Scenario } from '../scenario/scenario.ts';
import { type User } from '../scenario/users.ts';
import { offer, type Service } from '../service.ts';
import { endpoints } from './endpoints.ts';

type Entry = { time: Date; toRecord: () => unknown };

const query = {
  tab: oneOf('Recent', 'RecentWithInternal', 'Unanswered', 'Clients', 'Colleagues'),
  pageSize: optional(wholeText),
  pageNumber: optional(wholeText),
  earliest: optional(dateText),
  latest: optional(dateText),
};

const hasTakenPart = (user: User, entries: readonly Communication[]): boolean =>
  entries.some((entry) => participantsOf(entry).includes(user.guid));

/** Returns an entry for each contact whose latest call or message passes `isListed`. */
function listByRequest(
  scenario: Scenario,
  isListed: (request: Communication, contact: Contact) => boolean,
): Entry[] {
  return scenario.contacts.all().flatMap((contact) => {
    const request = contact.isDeleted ? undefined : lastRequestOf(scenario, contact);
    if (!request || !isListed(request, contact)) return [];
    return { time: request.at, toRecord: () => toContactRecord(scenario, contact) };
  });
}

const listClients = (scenario: Scenario): Entry[] =>
  scenario.contacts
    .all()
    .filter(({ isDeleted, isAutomatic }) => !isDeleted && !isAutomatic)
    .map((contact) => ({
      time: contact.createdAt,
      toRecord: () => toContactRecord(scenario, contact),
    }));

const listColleagues = (scenario: Scenario, viewer: User): Entry[] =>
  [...scenario.users.values()]
    .filter(({ isDeleted, guid }) => !isDeleted && guid !== viewer.guid)
    .map((colleague) => ({
      time:
        scenario.journal.betweenColleagues(colleague.guid, viewer.guid).at(-1)?.at ?? new Date(0),
      toRecord: () => toColleagueRecord(scenario, colleague, viewer),
    }));

const listRecent = (scenario: Scenario, viewer: User): Entry[] =>
  listByRequest(scenario, (_, contact) =>
    phonesOf(contact).some((phone) => hasTakenPart(viewer, scenario.journal.withClient(phone))),
  );

function listUnanswered(scenario: Scenario, viewer: User): Entry[] {
  const rights = rightsOf(scenario, viewer);
  return listByRequest(
    scenario,
    (request) => isUnanswered(request) && mayRead(rights, viewer, ownersOf(request)),
  );
}

/** Handles requests for the lists of clients and colleagues with their latest call or message. */
export function offerInteractions(service: Service): void {
  const { scenario } = service;
  offer(service, 'GET', endpoints.getInteractionsUrl, (request, user) => {
    const { tab, pageSize = 200, pageNumber = 1, earliest, latest } = readQuery(request, query);
    const page = (entries: Entry[]) =>
      entries.slice((pageNumber - 1) * pageSize, pageNumber * pageSize);
    const newest = (entries: Entry[]) =>
      entries
        .filter(({ time }) => !latest || time < new Date(latest))
        .filter(({ time }) => !earliest || time > new Date(earliest))
        .sort((a, b) => b.time.getTime() - a.time.getTime())
        .slice(0, pageSize);
    const tabs: Record<typeof tab, () => Entry[]> = {
      Clients: () => page(listClients(scenario)),
      Colleagues: () => page(listColleagues(scenario, user)),
      Recent: () => newest(listRecent(scenario, user)),
      RecentWithInternal: () =>
        newest([
          ...listRecent(scenario, user),
          ...listColleagues(scenario, user).filter(({ time }) => time.getTime() > 0),
        ]),
      Unanswered: () => newest(listUnanswered(scenario, user)),
    };
    return json({ data: { contacts: tabs[tab]().map(({ toRecord }) => toRecord()) } });
  });
}
