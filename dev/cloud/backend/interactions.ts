/*
 * Answers a request for one page of contacts, chosen by the `tab` value. Each tab first collects
 * entries from the scenario, and a shared helper then cuts them to a page. Clients and colleagues
 * are paged by number in the order of their source, while the other tabs take the newest entries
 * within a period.
 */
import { json } from '../http/router.ts';
import { dateText, oneOf, optional, readQuery, wholeText } from '../http/shape.ts';
import { toColleagueRecord, toContactRecord } from '../records/contact-records.ts';
import { isUnanswered, lastRequestOf } from '../records/interaction-records.ts';
import { type Contact, phonesOf } from '../scenario/contacts.ts';
import { type Communication, participantsOf } from '../scenario/journal.ts';
import { mayRead, rightsOf } from '../scenario/rights.ts';
import { type Scenario } from '../scenario/scenario.ts';
import { type User } from '../scenario/users.ts';
import { addRoute, type Service } from '../service.ts';
import { endpoints } from './endpoints.ts';

/**
 * Filtering and sorting need just `time`. The record is behind a function, so it is built only for
 * entries that reach the page.
 */
type ListEntry = { time: Date; toRecord: () => unknown };

/** Marks colleagues who have never had a call with the user. */
const NEVER = new Date(0);

const query = {
  tab: oneOf('Recent', 'RecentWithInternal', 'Unanswered', 'Clients', 'Colleagues'),
  pageSize: optional(wholeText),
  pageNumber: optional(wholeText),
  earliest: optional(dateText),
  latest: optional(dateText),
};

const hasTakenPart = (user: User, entries: readonly Communication[]): boolean =>
  entries.some((entry) => participantsOf(entry).includes(user.guid));

/** Lists the contacts that `isListed` accepts. Skips contacts without any call or message. */
function listContactsByLastRequest(
  scenario: Scenario,
  isListed: (request: Communication, contact: Contact) => boolean,
): ListEntry[] {
  const entries: ListEntry[] = [];
  for (const contact of scenario.contacts.all()) {
    if (contact.isDeleted) continue;
    const lastRequest = lastRequestOf(scenario, contact);
    if (!lastRequest || !isListed(lastRequest, contact)) continue;
    entries.push({ time: lastRequest.at, toRecord: () => toContactRecord(scenario, contact) });
  }
  return entries;
}

/**
 * Unlike the lists based on the last request, this one keeps contacts without any call or message,
 * and so uses the creation date as the time.
 */
const listClients = (scenario: Scenario): ListEntry[] =>
  scenario.contacts
    .all()
    .filter(({ isDeleted, isAutomatic }) => !isDeleted && !isAutomatic)
    .map((contact) => ({
      time: contact.createdAt,
      toRecord: () => toContactRecord(scenario, contact),
    }));

const listColleagues = (scenario: Scenario, viewer: User): ListEntry[] =>
  [...scenario.users.values()]
    .filter(({ isDeleted, guid }) => !isDeleted && guid !== viewer.guid)
    .map((colleague) => ({
      time: scenario.journal.betweenColleagues(colleague.guid, viewer.guid).at(-1)?.at ?? NEVER,
      toRecord: () => toColleagueRecord(scenario, colleague, viewer),
    }));

/**
 * The viewer must have taken part in some entry with one of the contact's phones, not necessarily
 * the latest. The time still comes from `lastRequestOf`, which isn't told who the viewer is.
 */
const listRecent = (scenario: Scenario, viewer: User): ListEntry[] =>
  listContactsByLastRequest(scenario, (_, contact) =>
    phonesOf(contact).some((phone) => hasTakenPart(viewer, scenario.journal.withClient(phone))),
  );

/**
 * The rights are worked out once and reused for all contacts. Only the request from
 * `lastRequestOf` is tested, so an older unanswered one alone doesn't list the contact.
 */
function listUnanswered(scenario: Scenario, viewer: User): ListEntry[] {
  const rights = rightsOf(scenario, viewer);
  return listContactsByLastRequest(
    scenario,
    (request) => isUnanswered(request) && mayRead(rights, viewer, request),
  );
}

/** Handles requests for the lists of clients and colleagues with their latest call or message. */
export function addInteractionRoutes(service: Service): void {
  const { scenario } = service;
  addRoute(service, 'GET', endpoints.getInteractionsUrl, (request, user) => {
    const { tab, pageSize = 200, pageNumber = 1, earliest, latest } = readQuery(request, query);
    // Page numbers start at 1. With the default size of 200, page 2 covers the indexes 200 to 399.
    const takePageByNumber = (entries: ListEntry[]) =>
      entries.slice((pageNumber - 1) * pageSize, pageNumber * pageSize);
    // Both bounds are exclusive, and `pageNumber` has no effect here: a caller gets older entries
    // by sending an earlier `latest`. The filters create new arrays, so sorting leaves the given
    // one as it was.
    const takeNewestInPeriod = (entries: ListEntry[]) =>
      entries
        .filter(({ time }) => !latest || time < new Date(latest))
        .filter(({ time }) => !earliest || time > new Date(earliest))
        .sort((a, b) => b.time.getTime() - a.time.getTime())
        .slice(0, pageSize);
    const listEntries = (): ListEntry[] => {
      // The cases cover all values that `query` accepts for `tab`, so there is no default. A new
      // tab needs a case here too.
      switch (tab) {
        case 'Clients':
          return takePageByNumber(listClients(scenario));
        case 'Colleagues':
          return takePageByNumber(listColleagues(scenario, user));
        case 'Recent':
          return takeNewestInPeriod(listRecent(scenario, user));
        case 'RecentWithInternal': {
          const colleagues = listColleagues(scenario, user);
          // Compares object identity, which works because all colleagues without a call share the
          // one `NEVER` object. A fresh `new Date(0)` would differ from it and let them into the
          // list.
          const colleaguesWithCalls = colleagues.filter(({ time }) => time !== NEVER);
          return takeNewestInPeriod([...listRecent(scenario, user), ...colleaguesWithCalls]);
        }
        case 'Unanswered':
          return takeNewestInPeriod(listUnanswered(scenario, user));
      }
    };
    return json({ data: { contacts: listEntries().map(({ toRecord }) => toRecord()) } });
  });
}
