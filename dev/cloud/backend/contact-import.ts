/*
 * Registers three routes on paths given by the caller: one imports clients from a CSV file, one
 * undoes an import, and one exports the saved clients. An import checks the header row and the
 * account's limit before it stores anything, and then readRow turns each row into a contact or a
 * problem. The contacts of one import share a random tag, which the response returns and the undo
 * route expects. Import and undo each emit a single 'contacts' event after their changes. Contacts
 * that are deleted or automatic do not count as saved.
 */
import { randomUUID } from 'node:crypto';
import { parseCsv, toCsv } from '../http/csv.ts';
import { json, Refusal } from '../http/router.ts';
import { flagText, readQuery, text, wholeText } from '../http/shape.ts';
import { readUpload } from '../http/upload.ts';
import { type Contact, phonesOf } from '../scenario/contacts.ts';
import { addRoute, type Service } from '../service.ts';

/**
 * An imported file must start with exactly these titles, and the export writes them too. readRow
 * depends on this order of columns.
 */
const header = [
  'First Name',
  'Middle Name',
  'Last Name',
  'E-mail Address',
  'Notes',
  'Phone 1',
  'Phone 2',
  'Phone 3',
];

/** An account can have at most this many saved clients. */
const CLIENTS_LIMIT = 9999;

type RowOutcome = { contact: Contact } | { problem: string };

/** Handles requests to import clients from a file, undo an import, and export all clients. */
export function addContactImportRoutes(
  service: Service,
  importPath: string,
  undoPath: string,
  exportPath: string,
): void {
  const { scenario } = service;
  const savedContacts = () =>
    scenario.contacts.all().filter(({ isDeleted, isAutomatic }) => !isDeleted && !isAutomatic);

  const readRow = (row: string[], importTag: string): RowOutcome => {
    const [firstName = '', middleName = '', lastName = '', email = '', notes = '', ...cells] = row;
    const phones = cells.map((cell) => cell.replace(/\D/g, '')).filter(Boolean);
    if (phones.length === 0) return { problem: 'No phone number' };
    const wrongPhone = phones.find((digits) => digits.length < 10 || digits.length > 15);
    if (wrongPhone) return { problem: `Wrong phone number ${wrongPhone}` };
    // Ten digits get the country code 1, so '(212) 555-0100' becomes '+12125550100'. Numbers of 11
    // to 15 digits only get the plus sign.
    const numbers = phones.map((digits) => `+${digits.length === 10 ? '1' : ''}${digits}`);
    // The comparison with false matters: an unknown number gives undefined and passes, and so does
    // the number of an automatic contact, which the import replaces.
    const isAnyNumberSaved = numbers.some(
      (number) => scenario.contacts.findByPhone(number)?.isAutomatic === false,
    );
    if (isAnyNumberSaved) return { problem: 'A client with this number exists' };
    const id = scenario.contacts.nextId();
    const now = new Date();
    const channels = [
      ...numbers.map((number, index) => ({ id: `${id}-${index + 1}`, phone: number, labels: [] })),
      ...(email ? [{ id: `${id}-mail`, email, labels: [] }] : []),
    ];
    // A contact takes the middle name into its first name: 'Ann' and 'Lee' become 'Ann Lee'. The
    // export therefore leaves the middle column empty.
    const contact = {
      id,
      firstName: `${firstName} ${middleName}`.trim(),
      lastName,
      comment: notes || null,
      channels,
      isAutomatic: false,
      externalContacts: [],
      createdAt: now,
      changedAt: now,
      isDeleted: false,
      importTag,
    };
    return { contact };
  };

  addRoute(service, 'POST', importPath, async (request) => {
    const { force } = readQuery(request, { tzoffset: wholeText, force: flagText });
    const file = await readUpload(request);
    const [titles = [], ...rows] = parseCsv(await file.text());
    if (titles.join() !== header.join()) {
      throw new Refusal(400, { message: 'The header row is not that of the template' });
    }
    // With 9990 saved clients, 9 more rows are allowed. A longer file is refused with these
    // amounts, unless `force` is set: then the first 9 rows are read and the others are skipped.
    const allowed = Math.max(0, CLIENTS_LIMIT - savedContacts().length);
    if (rows.length > allowed && !force) {
      const data = {
        tryToImportAmount: rows.length,
        limitAmount: CLIENTS_LIMIT,
        allowedToImportAmount: allowed,
      };
      throw new Refusal(403, { data });
    }
    const tag = randomUUID();
    const rejected: string[][] = [];
    let importedAmount = 0;
    for (const row of rows.slice(0, allowed)) {
      // Each contact is stored before the next row is read, so readRow also checks a row against
      // the earlier rows of the same file.
      const outcome = readRow(row, tag);
      if ('problem' in outcome) {
        rejected.push([...row, outcome.problem]);
        continue;
      }
      // readRow has rejected numbers of saved clients, so a contact found here is automatic and
      // gives way to the imported one.
      for (const phone of phonesOf(outcome.contact)) {
        const automatic = scenario.contacts.findByPhone(phone);
        if (automatic)
          scenario.contacts.put({ ...automatic, isDeleted: true, changedAt: new Date() });
      }
      scenario.contacts.put(outcome.contact);
      importedAmount += 1;
    }
    scenario.events.emit('contacts', { isImport: true });
    const headers = {
      'X-IMPORTED-AMOUNT': String(importedAmount),
      'X-TOTAL-AMOUNT': String(rows.length),
      'X-ERROR-AMOUNT': String(rejected.length),
      'X-TAG': tag,
    };
    // Status 200 with an empty body means that no row was rejected. Otherwise 202 carries the
    // rejected rows as a base64 CSV, each with its problem appended.
    if (rejected.length === 0) return { status: 200, headers, body: '' };
    const body = Buffer.from(toCsv([[...header, 'Error'], ...rejected])).toString('base64');
    return { status: 202, headers: { ...headers, 'content-type': 'text/plain' }, body };
  });

  addRoute(service, 'DELETE', undoPath, (request) => {
    const { tag } = readQuery(request, { tag: text });
    // Clients deleted since the import are no longer among the saved ones, so undoing the same
    // import twice gives 404.
    const imported = savedContacts().filter(({ importTag }) => importTag === tag);
    if (imported.length === 0) throw new Refusal(404, { message: 'There is no such import' });
    const now = new Date();
    imported.forEach((contact) =>
      scenario.contacts.put({ ...contact, isDeleted: true, changedAt: now }),
    );
    scenario.events.emit('contacts', { isImport: true });
    return json({ status: 'del' });
  });

  addRoute(service, 'GET', exportPath, () => {
    const rows = savedContacts().map((contact) => {
      // There are three phone columns, so further numbers are left out and missing ones become
      // empty cells.
      const [first = '', second = '', third = ''] = phonesOf(contact);
      const email = contact.channels.find((channel) => channel.email)?.email ?? '';
      return [
        contact.firstName,
        '',
        contact.lastName,
        email,
        contact.comment ?? '',
        first,
        second,
        third,
      ];
    });
    const day = new Date().toISOString().slice(0, 10);
    return {
      status: 200,
      headers: {
        'content-type': 'text/csv; charset=utf-8',
        'content-disposition': `attachment; filename="clients_${day}.csv"`,
      },
      body: toCsv([header, ...rows]),
    };
  });
}
