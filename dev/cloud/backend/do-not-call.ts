/*
 * Serves the company's do-not-call list and the switch for the national check. Uploads by POST,
 * PATCH and PUT all go through `importFile`, which calls `importList` with a different destination
 * for each and lets it write into `scenario.dialer.doNotCallLists`. The tag that an import returns
 * can later be sent to the `bytag` route to undo it. The national check sits in the same dialer
 * object, and the time of its last change limits how soon it can change again.
 */
import { toCsv } from '../http/csv.ts';
import { type CloudAnswer, type CloudRequest, json, Refusal } from '../http/router.ts';
import { flag, flagText, readBody, readQuery, text } from '../http/shape.ts';
import { type Dialer, type RecordList } from '../scenario/campaigns.ts';
import { addRoute, type Service } from '../service.ts';
import { endpoints } from './endpoints.ts';
import { importList, type ListImport, undoImport } from './list-import.ts';

const base = endpoints.tenantDncListsApiUrl;
const settings = `${endpoints.instanceSettingsBaseUrl}/fdnc-check`;
const LINES_LIMIT = 100_000;
const UPDATE_PERIOD_IN_SEC = 3600;

const toSettings = ({ nationalCheck }: Dialer) => ({
  checkFdncForCampaignsMode: nationalCheck.mode,
  updatedAt: nationalCheck.updatedAt.toISOString(),
  updatePeriodInSeconds: UPDATE_PERIOD_IN_SEC,
});

/**
 * Handles requests for the company's do-not-call list, and for the setting that turns on the
 * national do-not-call list.
 */
export function addDoNotCallRoutes(service: Service): void {
  const { scenario } = service;

  // Throws instead of returning undefined, so handlers can use the result without a check. In the
  // PATCH and PUT routes it runs before the upload is read, so an unknown id is refused first.
  const findList = (id = ''): RecordList => {
    const list = scenario.dialer.doNotCallLists.get(id);
    if (!list) throw new Refusal(404, { detail: `There is no list ${id}` });
    return list;
  };

  addRoute(service, 'GET', base, () => {
    const items = [...scenario.dialer.doNotCallLists.values()].map(
      ({ id, name, createdAt, rows }) => ({
        id,
        name,
        created: createdAt.toISOString(),
        validLines: rows.length,
      }),
    );
    return json({ items });
  });

  // Takes the phone number from the first column of each line. No other column is mapped, so names
  // and notes stay empty.
  const importFile = (
    request: CloudRequest,
    userGuid: string,
    destination: Pick<ListImport, 'existingList' | 'replacesRows'>,
  ): Promise<CloudAnswer> =>
    importList(request, {
      ...readQuery(request, { breakOnLinesLimit: flagText }),
      ...destination,
      lists: scenario.dialer.doNotCallLists,
      userGuid,
      columns: { notes: [], phones: [0] },
      linesLimit: LINES_LIMIT,
      errorPrefix: 'TenantDNCList',
    });

  addRoute(service, 'POST', `${base}/data`, (request, { guid }) => {
    // Only an upload that finds no list may create one. While a list exists, numbers have to come
    // through PATCH, which appends rows, or PUT, which replaces them.
    if (scenario.dialer.doNotCallLists.size === 0) {
      return importFile(request, guid, { existingList: null, replacesRows: false });
    }
    throw new Refusal(409, { errorCode: 'TenantDNCListAlreadyExists' });
  });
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
    // Flattens the phone arrays of the rows, so each number gets its own line below the title.
    const numbers = findList(params['id']).rows.flatMap(({ phones }) => phones);
    const body = toCsv([['Phone'], ...numbers.map((number) => [number])]);
    return { status: 200, headers: { 'content-type': 'text/csv' }, body };
  });

  addRoute(service, 'DELETE', `${base}/bytag`, (request) => {
    const { tag } = readQuery(request, { tag: text });
    if (undoImport(scenario.dialer.doNotCallLists, tag)) return json({});
    throw new Refusal(404, { detail: 'There is no such import' });
  });

  addRoute(service, 'DELETE', `${base}/:id`, ({ params }) => {
    // Going through `findList` makes an unknown id end in 404 instead of the answer `Deleted`.
    scenario.dialer.doNotCallLists.delete(findList(params['id']).id);
    return json({ status: 'Deleted' });
  });

  addRoute(service, 'GET', settings, () => json(toSettings(scenario.dialer)));

  addRoute(service, 'PUT', `${settings}/enabled`, (request) => {
    const isEnabled = readBody(request, flag);
    const { nationalCheck } = scenario.dialer;
    // The period is in seconds and `getTime()` in milliseconds, hence the factor 1000. After a
    // change at 12:00:00, further changes are refused until 13:00:00.
    const mayChangeAt = nationalCheck.updatedAt.getTime() + UPDATE_PERIOD_IN_SEC * 1000;
    // A forced check can't be switched here at any time, and gets the same 429 as a change that
    // comes too early.
    if (nationalCheck.mode === 'Forced' || mayChangeAt > Date.now()) {
      throw new Refusal(429, { message: 'This was changed a short while ago' });
    }
    // Sending the current value again also restarts the waiting period, because `updatedAt` is
    // renewed either way.
    scenario.dialer.nationalCheck = {
      mode: isEnabled ? 'Enabled' : 'Disabled',
      updatedAt: new Date(),
    };
    return json(toSettings(scenario.dialer));
  });
}
