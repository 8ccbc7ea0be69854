/*
 * Registers the routes that read and change entries of the scenario's journal. The list route
 * picks entries with findEntries, narrows them by date, sorts them newest first and turns one page
 * of them into records for the reader. The routes for single entries, voicemails and notes use
 * findEntry, which answers 404 for an unknown guid. Removing a voicemail puts a new entry into the
 * journal, while a note is written onto the entry that the journal returned.
 */
import { json, Refusal } from '../http/router.ts';
import {
  dateText,
  flagText,
  oneOf,
  optional,
  readQuery,
  type RecordOf,
  text,
  textList,
} from '../http/shape.ts';
import { type Reader, toCommunicationRecord } from '../records/communication-records.ts';
import { type Communication } from '../scenario/journal.ts';
import { mayRead, rightsOf } from '../scenario/rights.ts';
import { type User } from '../scenario/users.ts';
import { addRoute, type Service } from '../service.ts';
import { endpoints } from './endpoints.ts';

const base = endpoints.getCommunicationThreadUrl;
const PAGE_SIZE = 50;
const COMMENT_LIMIT = 900;

const query = {
  guids: optional(textList),
  Type: optional(text),
  Phone: optional(textList),
  Origin: optional(oneOf('Internal')),
  UserId: optional(text),
  earliest: optional(dateText),
  latest: optional(dateText),
};

/** Handles requests for past calls and messages, and for their voicemails and notes. */
export function addCommunicationRoutes(service: Service): void {
  const { scenario } = service;

  const findEntry = (guid = ''): Communication => {
    const entry = scenario.journal.get(guid);
    if (!entry) throw new Refusal(404, { errorCode: 'CouldNotLocateRequest' });
    return entry;
  };

  const findEntries = (
    { guids, UserId: colleagueGuid, Phone: phones = [] }: RecordOf<typeof query>,
    user: User,
  ): readonly Communication[] => {
    const { journal } = scenario;
    // The first filter that is present decides and the others are ignored: guids, then the
    // colleague, then the phones. With none of them the result is empty.
    if (guids) return guids.flatMap((guid) => journal.get(guid) ?? []);
    if (colleagueGuid) return journal.betweenColleagues(user.guid, colleagueGuid);
    return phones.flatMap((phone) => journal.withClient(phone));
  };

  addRoute(service, 'GET', base, (request, user) => {
    const filter = readQuery(request, query);
    const { earliest, latest } = filter;
    const reader: Reader = { user, rights: rightsOf(scenario, user), origin: request.origin };
    // Both time limits are inclusive. The cut to one page comes after the sort, so the page holds
    // the 50 newest matches rather than the first 50 found.
    const page = findEntries(filter, user)
      .filter(({ at }) => !latest || at <= new Date(latest))
      .filter(({ at }) => !earliest || at >= new Date(earliest))
      .toSorted((a, b) => b.at.getTime() - a.at.getTime())
      .slice(0, PAGE_SIZE);
    return json({ requests: page.map((entry) => toCommunicationRecord(scenario, entry, reader)) });
  });

  addRoute(service, 'GET', `${base}/exist`, (request) => {
    const { Phone = [] } = readQuery(request, { Type: text, Phone: textList });
    return json(Phone.some((phone) => scenario.journal.withClient(phone).length > 0));
  });

  addRoute(service, 'DELETE', `${base}/voicemails`, (request, user) => {
    const { requestIds, removeText } = readQuery(request, {
      requestIds: textList,
      removeText: flagText,
    });
    for (const guid of requestIds) {
      const entry = findEntry(guid);
      if (entry.kind !== 'call' || !entry.voicemail) {
        throw new Refusal(400, { errorCode: 'NoVoicemail' });
      }
      // The voicemail stays on the entry, marked with who removed it and when. Its text is emptied
      // only if the query asks for that.
      const removed = { byGuid: user.guid, at: new Date() };
      const text = removeText ? '' : entry.voicemail.text;
      scenario.journal.put({ ...entry, voicemail: { ...entry.voicemail, text, removed } });
    }
    return json({});
  });

  addRoute(service, 'GET', `${base}/:guid`, ({ params }, user) => {
    // The status alone carries the answer: 404 for an unknown entry, 403 for one that the user may
    // not read, and otherwise success with an empty object.
    if (!mayRead(rightsOf(scenario, user), user, findEntry(params['guid']))) {
      throw new Refusal(403, { message: 'This request belongs to others' });
    }
    return json({});
  });

  addRoute(service, 'POST', `${base}/:guid/comment`, ({ params, headers, body }, user) => {
    const comment = body.toString('utf8');
    // Testing the prefix also admits a type with a charset, such as 'text/plain; charset=utf-8'.
    // The length counts UTF-16 units of the decoded text, not bytes, and exactly 900 passes.
    if (!headers['content-type']?.startsWith('text/plain') || comment.length > COMMENT_LIMIT) {
      throw new Refusal(400, { message: 'A note is plain text of 900 characters at most' });
    }
    const commented = { byGuid: user.guid, at: new Date() };
    Object.assign(findEntry(params['guid']), { comment, commented });
    return json({});
  });

  addRoute(service, 'DELETE', `${base}/:guid/comment`, ({ params }) => {
    findEntry(params['guid']).comment = null;
    return json({});
  });
}
