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
import { offer, type Service } from '../service.ts';
import { createAreaCodesFile } from './area-codes-file.ts';
import { isUnderWay, stateOf } from './campaign-states.ts';
import { endpoints } from './endpoints.ts';
import { importList, type ListColumns, type ListImport, undoImport } from './list-import.ts';

const base = endpoints.recordListsApiUrl;
const LINES_LIMIT = 50_000;
const LISTS_LIMIT = 100;

const phoneCodes = Array.from({ length: 10 }, (_, index) => `Phone${index + 1}`);
/** The field that an import suggests for a column of the CSV file, by the column's title. */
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

function readColumns(request: CloudRequest): Pick<ListImport, 'columns' | 'breakOnLinesLimit'> {
  const shape = { breakOnLinesLimit: flagText, dataindexes: textList, commentindexes: textList };
  const { breakOnLinesLimit, dataindexes, commentindexes } = readQuery(request, shape);
  const places = new Map(
    dataindexes.map((entry): [string, number] => {
      const [code = '', place = ''] = entry.split(':');
      const isKnown = ['FirstName', 'MiddleName', 'LastName', ...phoneCodes].includes(code);
      if (!isKnown || !/^\d+$/.test(place)) {
        throw new Refusal(400, { message: `"${entry}" names no column` });
      }
      return [code, Number(place)];
    }),
  );
  const columns: ListColumns = {
    firstName: places.get('FirstName'),
    middleName: places.get('MiddleName'),
    lastName: places.get('LastName'),
    notes: commentindexes.map(Number),
    phones: phoneCodes.flatMap((code) => places.get(code) ?? []),
  };
  return { columns, breakOnLinesLimit };
}

/** Handles requests for record lists, which contain the people that campaigns call. */
export function offerRecordLists(service: Service): void {
  const { scenario } = service;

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

  offer(service, 'GET', base, () => json({ items: listExisting().map(toRecord) }));

  offer(service, 'GET', `${base}/usings`, () => {
    const usings = listExisting().map(({ id }) => ({
      recordListId: id,
      usedInCampaigns: campaignsOf(id),
    }));
    return json({ usings });
  });

  offer(service, 'POST', `${base}/mapping/resolve`, async (request) => {
    const [titles = [], example = []] = parseCsv(await readUploadHead(request), 2);
    return json(
      titles.map((title, index) => ({
        clientColumnIndex: index,
        clientColumnName: title,
        clientColumnExample: example[index] ?? '',
        mapToColumnCode: codesByTitle[title.toLowerCase()],
      })),
    );
  });

  const takeFile = async (
    request: CloudRequest,
    userGuid: string,
    target: RecordList | null,
    isReplaced: boolean,
  ): Promise<CloudAnswer> => {
    const answer = await importList(request, {
      ...readColumns(request),
      lists: scenario.dialer.recordLists,
      target,
      isReplaced,
      userGuid,
      linesLimit: LINES_LIMIT,
      errorPrefix: 'RecordList',
    });
    const { mode } = scenario.dialer.nationalCheck;
    const check = mode === 'Disabled' ? 'DisabledOnTenant' : 'Success';
    return { ...answer, headers: { ...answer.headers, 'X-FDNC-RESULT': check } };
  };

  offer(service, 'POST', `${base}/data`, (request, { guid }) => {
    if (listExisting().length < LISTS_LIMIT) return takeFile(request, guid, null, false);
    const answer = json({ errorCode: 'RecordListsCountLimitReached' }, 403);
    return { ...answer, headers: { ...answer.headers, 'X-LISTS-LIMIT': String(LISTS_LIMIT) } };
  });
  offer(service, 'PATCH', `${base}/:id/data`, (request, { guid }) =>
    takeFile(request, guid, findList(request.params['id']), false),
  );
  offer(service, 'PUT', `${base}/:id/data`, (request, { guid }) =>
    takeFile(request, guid, findList(request.params['id']), true),
  );

  offer(service, 'GET', `${base}/:id/data`, ({ params }) => {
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

  offer(service, 'DELETE', `${base}/bytag`, (request) => {
    const { tag } = readQuery(request, { tag: text });
    if (undoImport(scenario.dialer.recordLists, tag)) return json({});
    throw new Refusal(404, { detail: 'There is no such import' });
  });

  offer(service, 'DELETE', `${base}/:id`, ({ params }) => {
    const list = findList(params['id']);
    scenario.dialer.recordLists.set(list.id, { ...list, isDeleted: true });
    for (const campaign of scenario.dialer.campaigns.values()) {
      if (!campaign.recordLists.includes(list.id) || isUnderWay(campaign)) continue;
      const recordLists = campaign.recordLists.filter((id) => id !== list.id);
      const changed = { ...campaign, recordLists };
      scenario.dialer.campaigns.set(campaign.campaignId, { ...changed, state: stateOf(changed) });
    }
    return json({ status: 'Deleted' });
  });

  offer(service, 'POST', `${base}/:id/local-presence/score/calculate`, (request) => {
    const list = findList(request.params['id']);
    const { businessNumbers } = readBody(request, record({ businessNumbers: listOf(phone) }));
    const own = [...scenario.numbers.values()].filter(({ deletedAt }) => !deletedAt);
    const areaCodes = areaCodesOf(list);
    const serves = (code: string) => own.some(({ number }) => isCoveredBy(code, number));
    return json({
      ...scoreCoverage(list, businessNumbers),
      notInAccountAreaCodes: areaCodes.filter((code) => !serves(code)),
      suggestedBns: own
        .map(({ number }) => number)
        .filter((number) => areaCodes.some((code) => isCoveredBy(code, number))),
    });
  });

  offer(service, 'POST', `${base}/:id/local-presence/score/report`, (request) => {
    const shape = record({ businessNumbers: listOf(phone), campaignName: text });
    const { businessNumbers, campaignName } = readBody(request, shape);
    return createAreaCodesFile(campaignName, findList(request.params['id']), businessNumbers);
  });
}
