/*
 * Registers the routes that list, search, create, edit and delete contacts and their channels. A
 * contact is either automatic or saved, and an edit makes it saved. Before a contact gets a phone
 * number, findContactsToReplace looks for its present holder, and an automatic holder is deleted
 * in the same change. Handlers that change contacts build new objects and pass them to
 * applyChange, which stores them, emits one event and shapes the answer. Deleted contacts stay in
 * the store with a flag, so that a list of recent changes can include them.
 */
import { json, Refusal } from '../http/router.ts';
import {
  dateText,
  digitsText,
  flagText,
  listOf,
  nullable,
  optional,
  phone,
  readBody,
  readQuery,
  record,
  type Shaped,
  text,
  textList,
  wholeText,
} from '../http/shape.ts';
import { toContactRecord } from '../records/contact-records.ts';
import { lastRequestOf } from '../records/interaction-records.ts';
import { type Channel, type Contact, phonesOf } from '../scenario/contacts.ts';
import { type ContactsChange, recordCommunication, type Scenario } from '../scenario/scenario.ts';
import { addRoute, type Service } from '../service.ts';
import { addContactImportRoutes } from './contact-import.ts';
import { endpoints } from './endpoints.ts';

const base = endpoints.getContactsCcUrl;

const FOUND_LIMIT = 100;

const search = {
  phone: optional(textList),
  includeApiSearch: optional(flagText),
  updatedSince: optional(dateText),
  page: optional(wholeText),
  pageSize: optional(wholeText),
};
const newContact = record({
  FirstName: optional(nullable(text)),
  LastName: optional(nullable(text)),
  InitialPhoneNumber: optional(nullable(text)),
});
const contactChange = record({
  firstName: optional(text),
  lastName: optional(text),
  comment: optional(nullable(text)),
});
const channelBody = record({
  phone: optional(phone),
  email: optional(text),
  labels: optional(listOf(text)),
});

/**
 * Kinds that are missing from the change become empty arrays. Deleted contacts are reported by id
 * alone.
 */
const toChangeSet = (
  scenario: Scenario,
  { created = [], updated = [], deleted = [] }: ContactsChange,
) => ({
  createdContacts: created.map((contact) => toContactRecord(scenario, contact)),
  updatedContacts: updated.map((contact) => toContactRecord(scenario, contact)),
  deletedContactIds: deleted.map(({ id }) => id),
});

const findContact = ({ contacts }: Scenario, id = ''): Contact => {
  const contact = contacts.get(id);
  if (!contact || contact.isDeleted)
    throw new Refusal(404, { message: `There is no contact ${id}` });
  return contact;
};

/**
 * A saved contact replaces the automatic contact with the same number. Returns that automatic
 * contact, if there is one. Refuses the number if another saved contact already has it.
 */
function findContactsToReplace(
  { contacts }: Scenario,
  number: string,
  savedContactId?: string,
): Contact[] {
  const contactWithNumber = contacts.findByPhone(number);
  // `savedContactId` is the contact that is to get the number. If it already has the number
  // itself, nothing stands in the way.
  const isNumberFree = !contactWithNumber || contactWithNumber.id === savedContactId;
  if (isNumberFree) return [];
  // The array can serve directly as `deleted` of a change. refuseDuplicate throws, so a saved
  // contact is never returned for replacement.
  return contactWithNumber.isAutomatic ? [contactWithNumber] : refuseDuplicate(contactWithNumber);
}

function refuseDuplicate({ id, firstName, lastName, channels }: Contact): never {
  throw new Refusal(409, { data: [{ contactId: id, firstName, lastName, channels }] });
}

/**
 * Stores the created, updated and deleted contacts, notifies all open pages, and returns the
 * contacts in the format used in responses.
 */
function applyChange(scenario: Scenario, change: ContactsChange) {
  const { contacts, events } = scenario;
  const { created = [], updated = [] } = change;
  const changedAt = new Date();
  const deleted = change.deleted?.map((contact) => ({ ...contact, isDeleted: true, changedAt }));
  // Deleted contacts are put first, so the new holder of a number is stored after the automatic
  // contact that gave it up.
  for (const contact of [...(deleted ?? []), ...created, ...updated]) contacts.put(contact);
  // The event and the answer carry the flagged copies instead of the contacts that were passed in.
  const appliedChange = { ...change, deleted };
  events.emit('contacts', appliedChange);
  return toChangeSet(scenario, appliedChange);
}

/**
 * The last two fields win over `change`. An edit thus turns an automatic contact into a saved one,
 * and the new time makes it appear in lists that use `updatedSince`.
 */
const applyEdit = (contact: Contact, change: Partial<Contact>): Contact => ({
  ...contact,
  ...change,
  isAutomatic: false,
  changedAt: new Date(),
});

export function addContactRoutes(service: Service): void {
  const { scenario } = service;

  const listContacts = (request: Parameters<typeof readQuery>[0]) => {
    const { phone: phones, updatedSince, page = 1, pageSize = 100 } = readQuery(request, search);
    const since = updatedSince ? new Date(updatedSince) : null;
    // A lookup by phone skips unknown numbers and ignores `updatedSince`, and it can return
    // automatic contacts. Without phones only saved contacts are listed. Deleted ones are among
    // them only when `updatedSince` is given, so that the caller can learn of the deletion.
    const matchingContacts = phones
      ? phones.flatMap((number) => scenario.contacts.findByPhone(number) ?? [])
      : scenario.contacts
          .all()
          .filter(({ isAutomatic, isDeleted }) => !isAutomatic && (since !== null || !isDeleted))
          .filter(({ changedAt }) => !since || changedAt >= since);
    // Pages count from 1: page 3 with a size of 50 takes the matches from index 100 up to 149.
    const pageOfContacts = matchingContacts.slice((page - 1) * pageSize, page * pageSize);
    return json({
      data: { contacts: pageOfContacts.map((contact) => toContactRecord(scenario, contact)) },
    });
  };
  addRoute(service, 'GET', base, listContacts);
  addRoute(service, 'GET', endpoints.getContactsUrl, listContacts);

  addRoute(service, 'GET', `${base}/search/autocontacts`, (request) => {
    const { phone: digits } = readQuery(request, { phone: digitsText });
    // The digits may occur anywhere in a number, so '555' finds '+12125550100'.
    const contacts = scenario.contacts
      .all()
      .filter(({ isAutomatic, isDeleted }) => isAutomatic && !isDeleted)
      .filter((contact) => phonesOf(contact).some((number) => number.includes(digits)))
      .slice(0, FOUND_LIMIT);
    return json({
      data: { contacts: contacts.map((contact) => toContactRecord(scenario, contact)) },
    });
  });

  addRoute(service, 'POST', base, (request) => {
    const body = readBody(request, newContact);
    const number = body.InitialPhoneNumber ?? '';
    // This runs before anything is stored, so a number that belongs to a saved contact ends the
    // request without a change. A contact without a number needs no check and starts with no
    // channels.
    const deleted = number ? findContactsToReplace(scenario, number) : [];
    const id = scenario.contacts.nextId();
    const now = new Date();
    const created: Contact = {
      id,
      firstName: body.FirstName ?? '',
      lastName: body.LastName ?? '',
      comment: null,
      channels: number ? [{ id: `${id}-1`, phone: number, labels: [] }] : [],
      isAutomatic: false,
      externalContacts: [],
      createdAt: now,
      changedAt: now,
      isDeleted: false,
      importTag: null,
    };
    return json({ data: applyChange(scenario, { created: [created], deleted }) });
  });

  addContactImportRoutes(service, `${base}/import`, `${base}/bytag`, `${base}/export/csv`);

  addRoute(service, 'PATCH', `${base}/:id`, (request) => {
    const contact = findContact(scenario, request.params['id']);
    const updated = applyEdit(contact, readBody(request, contactChange));
    return json({ data: applyChange(scenario, { updated: [updated] }) });
  });

  addRoute(service, 'DELETE', `${base}/:id`, ({ params }) =>
    json({ data: applyChange(scenario, { deleted: [findContact(scenario, params['id'])] }) }),
  );

  addRoute(service, 'POST', `${base}/:id/readMessage`, (request) => {
    readBody(request, record({}));
    const latest = lastRequestOf(scenario, findContact(scenario, request.params['id']));
    // Acts only on an unread request, so calling this route again changes nothing. The request is
    // marked in place before it is passed on.
    if (latest && !latest.isRead) {
      latest.isRead = true;
      recordCommunication(scenario, latest, 'clientRead');
    }
    return json({});
  });

  // Adding, changing and removing a channel all end here. `channel` is only read for its phone
  // number, while `change` computes the new list of channels. Passing the contact's own id allows
  // an edit that keeps the number.
  const changeChannels = (
    contact: Contact,
    channel: Shaped<typeof channelBody>,
    change: (channels: Channel[]) => Channel[],
  ) => {
    const deleted = channel.phone ? findContactsToReplace(scenario, channel.phone, contact.id) : [];
    const updated = applyEdit(contact, { channels: change(contact.channels) });
    const contactOperationEvent = applyChange(scenario, { updated: [updated], deleted });
    return json({ data: { contactOperationEvent } });
  };

  addRoute(service, 'POST', `${base}/:id/channels`, (request) => {
    const contact = findContact(scenario, request.params['id']);
    const channel = readBody(request, channelBody);
    // The two sides are equal when both values are given or both are missing, so exactly one of
    // phone and email is accepted.
    if (!channel.phone === !channel.email) {
      throw new Refusal(400, { message: 'A channel is a phone number or an e-mail address' });
    }
    // The new id ends in the current time in milliseconds. In the object below, `labels` comes
    // first so that the body can replace the empty default, and `id` comes last so that the body
    // can't replace it.
    const id = `${contact.id}-${Date.now()}`;
    return changeChannels(contact, channel, (channels) => [
      ...channels,
      { labels: [], ...channel, id },
    ]);
  });

  addRoute(service, 'PATCH', `${base}/:id/channels/:channelId`, (request) => {
    const contact = findContact(scenario, request.params['id']);
    const { channelId } = request.params;
    if (!contact.channels.some(({ id }) => id === channelId)) {
      throw new Refusal(404, { message: `The contact has no channel ${channelId}` });
    }
    const channel = readBody(request, channelBody);
    // The body is merged over the one channel with this id. The other channels and their order
    // stay as they are.
    return changeChannels(contact, channel, (channels) =>
      channels.map((existing) =>
        existing.id === channelId ? { ...existing, ...channel } : existing,
      ),
    );
  });

  // The empty object stands for a channel without a phone, so no number is checked when a channel
  // is removed.
  addRoute(service, 'DELETE', `${base}/:id/channels/:channelId`, ({ params }) =>
    changeChannels(findContact(scenario, params['id']), {}, (channels) =>
      channels.filter(({ id }) => id !== params['channelId']),
    ),
  );
}
