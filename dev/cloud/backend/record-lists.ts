/*
 * Lets a client upload, extend, replace, export, score and delete the lists of people that
 * campaigns call. An upload usually takes two steps: the mapping route suggests a field for each
 * CSV column, then a data route imports the file with the columns named in the query. The three
 * import routes share one function and differ in the list they write to and in whether old rows
 * are replaced. Deleted lists stay in the dialer's map with a flag, so lookups go through helpers
 * that skip them, and a deletion also updates the campaigns that used the list.
 */
import { parseCsv, toCsv } from '../http/csv.ts';
import { type CloudAnswer, type CloudRequest, json, Refusal } from '../http/router.ts';
import {
  flagText,
  listOf,
  phone,
  readBody,
  readQuery,
  record,
  text,
  textList,
} from '../http/shape.ts';
import { readUploadHead } from '../http/upload.ts';
import { type RecordList } from '../scenario/campaigns.ts';
import { areaCodesOf, countAreaCodes, isCoveredBy, scoreCoverage } from '../scenario/coverage.ts';
import { addRoute, type Service } from '../service.ts';
import { createAreaCodesFile } from './area-codes-file.ts';
import { isUnderWay, stateOf } from './campaign-states.ts';
import { endpoints } from './endpoints.ts';
import { importList, type ListColumns, type ListImport, undoImport } from './list-import.ts';

const base = endpoints.recordListsApiUrl;
const LINES_LIMIT = 50_000;
const LISTS_LIMIT = 100;

/**
 * Gives Phone1 to Phone10. The order matters, because it sets the order of a person's phones on
 * import and of the phone columns on export.
 */
const phoneCodes = Array.from({ length: 10 }, (_, index) => `Phone${index + 1}`);
const fieldCodes = ['FirstName', 'MiddleName', 'LastName', ...phoneCodes];
/** Maps the titles of CSV columns to the fields that an import suggests for them. */
const codesByTitle: Record<string, string> = {
  'first name': 'FirstName',
  'middle name': 'MiddleName',
  'last name': 'LastName',
  notes: 'Comment',
  comment: 'Comment',
  ...Object.fromEntries(phoneCodes.map((code, index) => [`phone ${index + 1}`, code])),
  phone: 'Phone1',
};

const toRecord = (list: RecordList) => ({
  id: list.id,
  name: list.name,
  created: list.createdAt.toISOString(),
  createdBy: list.createdBy,
  validLines: list.rows.length,
  areaCodeCounts: countAreaCodes(list),
});

/**
 * Reads which CSV column feeds which field. An entry in `dataindexes` joins a field code and a
 * column index counted from 0, so "LastName:2" takes last names from the third column. An unknown
 * code or an index that isn't made of digits refuses the whole request.
 */
function readColumns(request: CloudRequest): Pick<ListImport, 'columns' | 'breakOnLinesLimit'> {
  const shape = { breakOnLinesLimit: flagText, dataindexes: textList, commentindexes: textList };
  const { breakOnLinesLimit, dataindexes, commentindexes } = readQuery(request, shape);
  const columnIndexes = new Map<string, number>();
  for (const entry of dataindexes) {
    const [fieldCode = '', columnIndex = ''] = entry.split(':');
    const isKnownField = fieldCodes.includes(fieldCode);
    if (!isKnownField || !/^\d+$/.test(columnIndex)) {
      throw new Refusal(400, { message: `"${entry}" names no column` });
    }
    // If a field code occurs twice, the later entry wins.
    columnIndexes.set(fieldCode, Number(columnIndex));
  }
  // Phones follow the order of the phone codes, not of the query, and unused codes leave no gap.
  // For example, "Phone3:2" and "Phone1:4" become [4, 2]. Name fields without an entry stay
  // undefined.
  const columns: ListColumns = {
    firstName: columnIndexes.get('FirstName'),
    middleName: columnIndexes.get('MiddleName'),
    lastName: columnIndexes.get('LastName'),
    notes: commentindexes.map(Number),
    phones: phoneCodes
      .map((phoneCode) => columnIndexes.get(phoneCode))
      .filter((columnIndex) => columnIndex !== undefined),
  };
  return { columns, breakOnLinesLimit };
}

/** Handles requests for record lists, which contain the people that campaigns call. */
export function addRecordListRoutes(service: Service): void {
  const { scenario } = service;

  // Treats a deleted list like an unknown one, although it's still in the map. Routes that call
  // this need no check of their own, because the refusal ends the request.
  const findList = (id = ''): RecordList => {
    const list = scenario.dialer.recordLists.get(id);
    if (!list || list.isDeleted) throw new Refusal(404, { detail: `There is no list ${id}` });
    return list;
  };
  const listExisting = (): RecordList[] =>
    [...scenario.dialer.recordLists.values()].filter(({ isDeleted }) => !isDeleted);
  const campaignsOf = (listId: string): string[] =>
    [...scenario.dialer.campaigns.values()]
      .filter(({ recordLists }) => recordLists.includes(listId))
      .map(({ campaignId }) => campaignId);

  addRoute(service, 'GET', base, () => json({ items: listExisting().map(toRecord) }));

  addRoute(service, 'GET', `${base}/usings`, () => {
    const usings = listExisting().map(({ id }) => ({
      recordListId: id,
      usedInCampaigns: campaignsOf(id),
    }));
    return json({ usings });
  });

  addRoute(service, 'POST', `${base}/mapping/resolve`, async (request) => {
    // The first row supplies the titles and the second one an example value for each column.
    // Without any rows, both default to empty arrays and the answer is an empty list.
    const [titles = [], example = []] = parseCsv(await readUploadHead(request), 2);
    // Titles are compared in lower case, so "Phone 2" suggests Phone2. A title without a match
    // gives undefined, which JSON leaves out, so the client gets no `mapToColumnCode` for that
    // column.
    return json(
      titles.map((title, index) => ({
        clientColumnIndex: index,
        clientColumnName: title,
        clientColumnExample: example[index] ?? '',
        mapToColumnCode: codesByTitle[title.toLowerCase()],
      })),
    );
  });

  // Shared by the POST, PATCH and PUT routes. The caller chooses the destination: null creates a
  // list, and an existing list is extended or has its rows replaced, depending on `replacesRows`.
  const importFile = async (
    request: CloudRequest,
    userGuid: string,
    destination: Pick<ListImport, 'existingList' | 'replacesRows'>,
  ): Promise<CloudAnswer> => {
    const answer = await importList(request, {
      ...readColumns(request),
      ...destination,
      lists: scenario.dialer.recordLists,
      userGuid,
      linesLimit: LINES_LIMIT,
      errorPrefix: 'RecordList',
    });
    const { mode } = scenario.dialer.nationalCheck;
    // The result depends on the tenant's setting alone, not on the rows, and is added to whatever
    // answer the import gives. The spread keeps the headers that `importList` has set.
    const check = mode === 'Disabled' ? 'DisabledOnTenant' : 'Success';
    return { ...answer, headers: { ...answer.headers, 'X-FDNC-RESULT': check } };
  };

  addRoute(service, 'POST', `${base}/data`, (request, { guid }) => {
    // Deleted lists don't count towards the limit. With 99 lists the upload creates the 100th, and
    // with 100 it's refused before the file is read.
    if (listExisting().length < LISTS_LIMIT) {
      return importFile(request, guid, { existingList: null, replacesRows: false });
    }
    const answer = json({ errorCode: 'RecordListsCountLimitReached' }, 403);
    return { ...answer, headers: { ...answer.headers, 'X-LISTS-LIMIT': String(LISTS_LIMIT) } };
  });
  // `findList` runs while the arguments are built, so an unknown list is refused before the import
  // starts.
  addRoute(service, 'PATCH', `${base}/:id/data`, (request, { guid }) =>
    importFile(request, guid, {
      existingList: findList(request.params['id']),
      replacesRows: false,
    }),
  );
  addRoute(service, 'PUT', `${base}/:id/data`, (request, { guid }) =>
    importFile(request, guid, {
      existingList: findList(request.params['id']),
      replacesRows: true,
    }),
  );

  addRoute(service, 'GET', `${base}/:id/data`, ({ params }) => {
    // Pads the phones to ten columns, so that all rows are as long as the header. A person with
    // two phones gets eight empty cells. Several notes share one cell, separated by semicolons.
    const rows = findList(params['id']).rows.map(
      ({ firstName, middleName, lastName, notes, phones }) => [
        firstName,
        middleName,
        lastName,
        notes.join(';'),
        ...phoneCodes.map((_, index) => phones[index] ?? ''),
      ],
    );
    const titles = ['First Name', 'Middle Name', 'Last Name', 'Notes'];
    const header = [...titles, ...phoneCodes.map((_, index) => `Phone ${index + 1}`)];
    return { status: 200, headers: { 'content-type': 'text/csv' }, body: toCsv([header, ...rows]) };
  });

  addRoute(service, 'DELETE', `${base}/bytag`, (request) => {
    const { tag } = readQuery(request, { tag: text });
    if (undoImport(scenario.dialer.recordLists, tag)) return json({});
    throw new Refusal(404, { detail: 'There is no such import' });
  });

  addRoute(service, 'DELETE', `${base}/:id`, ({ params }) => {
    const list = findList(params['id']);
    // Keeps the list under its id but flags it, so that campaigns under way can still refer to it.
    // A copy is stored instead of changing the object that others may hold.
    scenario.dialer.recordLists.set(list.id, { ...list, isDeleted: true });
    for (const campaign of scenario.dialer.campaigns.values()) {
      // A campaign under way keeps the id of the deleted list. The others lose it.
      if (!campaign.recordLists.includes(list.id) || isUnderWay(campaign)) continue;
      const recordLists = campaign.recordLists.filter((id) => id !== list.id);
      const changed = { ...campaign, recordLists };
      // The state has to be worked out from the changed campaign, since losing a list can affect
      // it. Replacing the value of an existing key doesn't make the loop visit that campaign
      // again.
      scenario.dialer.campaigns.set(campaign.campaignId, { ...changed, state: stateOf(changed) });
    }
    return json({ status: 'Deleted' });
  });

  addRoute(service, 'POST', `${base}/:id/local-presence/score/calculate`, (request) => {
    const list = findList(request.params['id']);
    const { businessNumbers } = readBody(request, record({ businessNumbers: listOf(phone) }));
    const companyNumbers = [...scenario.numbers.values()]
      .filter(({ deletedAt }) => !deletedAt)
      .map(({ number }) => number);
    const areaCodes = areaCodesOf(list);
    // The score covers the numbers in the request, while the two other results look at all numbers
    // of the account that aren't deleted. If the list needs area codes A and B and the account's
    // one number covers A, then B is reported as not in the account and that number is suggested.
    return json({
      ...scoreCoverage(list, businessNumbers),
      notInAccountAreaCodes: areaCodes.filter(
        (areaCode) => !companyNumbers.some((number) => isCoveredBy(areaCode, number)),
      ),
      suggestedBns: companyNumbers.filter((number) =>
        areaCodes.some((areaCode) => isCoveredBy(areaCode, number)),
      ),
    });
  });

  addRoute(service, 'POST', `${base}/:id/local-presence/score/report`, (request) => {
    const shape = record({ businessNumbers: listOf(phone), campaignName: text });
    const { businessNumbers, campaignName } = readBody(request, shape);
    return createAreaCodesFile(campaignName, findList(request.params['id']), businessNumbers);
  });
}
