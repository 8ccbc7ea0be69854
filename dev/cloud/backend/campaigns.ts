/*
 * Registers the campaign routes and answers them from the collections in `scenario.dialer`. An
 * edit or a change of state stores a new object under the same id instead of altering the stored
 * one. Edits derive the state with stateOf, while the state route moves a campaign between
 * 'Ready', 'Preparing', 'Running' and 'Paused'. Deleting leaves a short record in the archive,
 * which the deleted routes read. Routes with a campaign id look it up with findCampaign, which
 * answers 404 for an unknown one.
 */
import { randomUUID } from 'node:crypto';
import { json, Refusal } from '../http/router.ts';
import {
  checkQuery,
  flagText,
  listOf,
  number,
  oneOf,
  optional,
  phone,
  readBody,
  readQuery,
  record,
  text,
  textList,
  wholeText,
} from '../http/shape.ts';
import { type Campaign, campaignBody, type ListRow, newCampaign } from '../scenario/campaigns.ts';
import { scoreCoverage } from '../scenario/coverage.ts';
import { systemDispositions } from '../scenario/dispositions.ts';
import { digitsOf } from '../scenario/journal.ts';
import { type Scenario } from '../scenario/scenario.ts';
import { addRoute, type Service } from '../service.ts';
import { createAreaCodesFile } from './area-codes-file.ts';
import { stateOf } from './campaign-states.ts';
import { endpoints } from './endpoints.ts';

const base = `${endpoints.getCampaignsApiUrl}/campaigns`;

/** How long a campaign stays "Preparing" after it has been started. */
const PREPARING_MS = 4000;
const DO_NOT_CALL_LIMIT = 1000;

const idsBody = record({ pageSize: number, ids: listOf(text) });
const listQuery = { PageSize: optional(wholeText), CalcLocalPresenceScore: optional(flagText) };

const numbersOf = ({ generalSettings }: Campaign): string[] =>
  (generalSettings.businessNumbers ?? []).map((entry) => entry.number);

/** Refuses the request. The page shows `title` to the user. */
const refuse = (status: number, title: string): never => {
  // Throwing ends the handler, and the return type `never` lets findCampaign put the call behind
  // `??` and still return a Campaign.
  throw new Refusal(status, { type: 'about:blank', title, status });
};

/**
 * Adds a coverage score, computed anew for each answer from the first record list and the business
 * numbers. Without a known list or without numbers the campaign is returned as it is. The score is
 * not written back to the store.
 */
const toAnswer = ({ dialer }: Scenario, campaign: Campaign): Campaign => {
  const list = dialer.recordLists.get(campaign.recordLists[0] ?? '');
  const numbers = numbersOf(campaign);
  return list && numbers.length > 0
    ? { ...campaign, localPresenceCoverage: scoreCoverage(list, numbers) }
    : campaign;
};

/** Handles requests for campaigns, and for the notes that record lists contain about clients. */
export function addCampaignRoutes(service: Service): void {
  const { scenario } = service;

  const findCampaign = (id = ''): Campaign =>
    scenario.dialer.campaigns.get(id) ?? refuse(404, 'This campaign no longer exists');
  const storeCampaign = (campaign: Campaign): void => {
    scenario.dialer.campaigns.set(campaign.campaignId, campaign);
  };
  const answerItems = (campaigns: Iterable<Campaign>) =>
    json({ items: [...campaigns].map((campaign) => toAnswer(scenario, campaign)) });

  addRoute(service, 'GET', base, (request) => {
    const { PageSize = 100 } = readQuery(request, listQuery);
    return answerItems([...scenario.dialer.campaigns.values()].slice(0, PageSize));
  });

  addRoute(service, 'POST', base, (request, { guid }) => {
    const created = new Date().toISOString();
    // The fields after the body win over fields of the same name in it. With no name and no record
    // list, the campaign is incomplete in the eyes of stateOf until an edit fills them.
    const campaign: Campaign = {
      ...readBody(request, newCampaign),
      campaignId: randomUUID(),
      uniqueName: '',
      createdBy: { userGuid: guid },
      created,
      updated: created,
      recordLists: [],
    };
    storeCampaign(campaign);
    return json({ campaign });
  });

  addRoute(service, 'POST', `${base}/query`, (request) => {
    const { ids } = readBody(request, idsBody);
    // An unknown id becomes an empty array, which flatMap drops. The answer keeps the order of the
    // requested ids and may be shorter than the request.
    return answerItems(ids.flatMap((id) => scenario.dialer.campaigns.get(id) ?? []));
  });

  addRoute(service, 'GET', `${base}/deleted`, (request) => {
    checkQuery(request, listQuery);
    return json({ items: [...scenario.dialer.archived.values()] });
  });

  addRoute(service, 'POST', `${base}/deleted/query`, (request) => {
    const { ids } = readBody(request, idsBody);
    return json({ items: ids.flatMap((id) => scenario.dialer.archived.get(id) ?? []) });
  });

  addRoute(service, 'GET', `${base}/defaults/disposition-results`, () => {
    const configurable = systemDispositions.filter(({ isConfigurable }) => isConfigurable);
    const results = configurable.map(({ id, isFinal }) => [
      id,
      { resultCode: isFinal ? 'Final' : 'Retry' },
    ]);
    return json(Object.fromEntries(results));
  });

  addRoute(service, 'GET', `${base}/user/:guid`, (request) => {
    const { states } = readQuery(request, { states: optional(textList) });
    const { guid } = request.params;
    // Without states in the query, campaigns in any state match. A campaign without an agents
    // setting gives undefined here, which counts as no match.
    const campaignsOfAgent = [...scenario.dialer.campaigns.values()].filter(
      ({ state, generalSettings }) =>
        (!states || states.includes(state)) &&
        generalSettings.agents?.some(({ userGuid }) => userGuid === guid),
    );
    return json({
      items: campaignsOfAgent.map(({ campaignId, uniqueName }) => ({ campaignId, uniqueName })),
    });
  });

  addRoute(service, 'GET', `${base}/:id`, (request) => {
    checkQuery(request, listQuery);
    return json(toAnswer(scenario, findCampaign(request.params['id'])));
  });

  addRoute(service, 'PUT', `${base}/:id`, (request, { guid }) => {
    const stored = findCampaign(request.params['id']);
    const body = readBody(request, campaignBody);
    // storeCampaign takes its key from the body, so a differing id would overwrite another
    // campaign.
    if (body.campaignId !== stored.campaignId) refuse(400, 'The ids differ');
    const name = body.uniqueName.trim();
    // The trimmed name is compared exactly, so 'Spring' and 'spring' may coexist. The campaign
    // itself is left out, so that saving it without a new name passes. Empty names may repeat,
    // because new campaigns start with one.
    const isTaken = [...scenario.dialer.campaigns.values()].some(
      (other) => other.uniqueName === name && other.campaignId !== stored.campaignId,
    );
    if (name !== '' && isTaken) refuse(409, `Another campaign is called ${name}`);
    const isStarted = stored.state === 'Running' || stored.state === 'Paused';
    // Only the first record list is compared, which is also the one that startCampaign and
    // toAnswer use.
    const changesModeOrList =
      body.campaignMode !== stored.campaignMode || body.recordLists[0] !== stored.recordLists[0];
    if (isStarted && changesModeOrList) {
      refuse(409, 'The dialing mode and the record list of a started campaign can’t be changed');
    }
    const campaign = {
      ...body,
      uniqueName: name,
      updated: new Date().toISOString(),
      updatedBy: { userGuid: guid },
    };
    // The editor's copy of the campaign may be stale, so the state that it sends is ignored.
    const state = stateOf({ ...campaign, state: stored.state });
    // A stored 'Ready' campaign whose edit removes all agents becomes 'Incomplete', while a
    // 'Paused' one stays 'Paused'.
    storeCampaign({ ...campaign, state });
    return json({ state });
  });

  addRoute(service, 'DELETE', `${base}/:id`, ({ params }) => {
    const { campaignId, uniqueName, campaignMode } = findCampaign(params['id']);
    // Only these four fields are kept. The settings and record lists go with the campaign.
    const archived = {
      id: campaignId,
      name: uniqueName,
      dialingMode: campaignMode,
      whenArchived: new Date().toISOString(),
    };
    scenario.dialer.campaigns.delete(campaignId);
    scenario.dialer.archived.set(campaignId, archived);
    return json(archived);
  });

  /** A started campaign is "Preparing" for a few seconds before it is "Running". */
  const startCampaign = (campaign: Campaign): void => {
    const list = scenario.dialer.recordLists.get(campaign.recordLists[0] ?? '');
    storeCampaign({ ...campaign, state: 'Preparing' });
    // The call to unref lets the process exit while this timer is still pending.
    setTimeout(() => {
      // Reads the campaign again, since it may have been edited or deleted while the timer ran.
      // Storing the older `campaign` would undo the edit or bring the deleted campaign back.
      const current = scenario.dialer.campaigns.get(campaign.campaignId);
      if (current?.state !== 'Preparing') return;
      // If no record list was found, the two "OnRun" fields are left out, because spreading
      // undefined adds nothing.
      storeCampaign({
        ...current,
        state: 'Running',
        ...(list && { recordListNameOnRun: list.name, sessionsCountOnRun: list.rows.length }),
      });
    }, PREPARING_MS).unref();
  };

  addRoute(service, 'PUT', `${base}/:id/state`, (request) => {
    const campaign = findCampaign(request.params['id']);
    const operations = oneOf('Run', 'Pause', 'Edit', 'Delete', 'Stop');
    const { operation } = readBody(request, record({ operation: operations }));
    // A paused campaign resumes at once, without the preparing phase. Combinations not listed
    // here, such as 'Pause' during 'Preparing', are answered with 409.
    if (operation === 'Run' && campaign.state === 'Ready') startCampaign(campaign);
    else if (operation === 'Run' && campaign.state === 'Paused')
      storeCampaign({ ...campaign, state: 'Running' });
    else if (operation === 'Pause' && campaign.state === 'Running')
      storeCampaign({ ...campaign, state: 'Paused' });
    else refuse(409, `${operation} is not possible in the state ${campaign.state}`);
    return json({});
  });

  addRoute(service, 'GET', `${base}/:id/session/:sessionId`, ({ params }) => {
    const lists = findCampaign(params['id']).recordLists.flatMap(
      (id) => scenario.dialer.recordLists.get(id) ?? [],
    );
    // The session id is an index into the rows of all the campaign's lists, joined in order. With
    // lists of 3 and 5 rows, id 4 is the second row of the second list. An index past the end, or
    // text that is not a number, finds no row.
    const row = lists.flatMap(({ rows }) => rows)[Number(params['sessionId'])];
    // The `return` lets TypeScript see that `row` is defined below.
    if (!row) return refuse(404, 'This record no longer exists');
    const { firstName, middleName, lastName, phones, notes } = row;
    const id = params['sessionId'];
    return json({
      id,
      firstName,
      middleName,
      lastName,
      phoneNumbers: phones,
      notes: notes.join(';'),
    });
  });

  addRoute(service, 'GET', `${base}/:id/local-presence/score/report`, ({ params }) => {
    const campaign = findCampaign(params['id']);
    const list = scenario.dialer.recordLists.get(campaign.recordLists[0] ?? '');
    return createAreaCodesFile(campaign.uniqueName, list, numbersOf(campaign));
  });

  addRoute(service, 'PUT', `${base}/:id/dnc/items`, (request) => {
    const { campaignId } = findCampaign(request.params['id']);
    const digits = readBody(request, phone);
    if (digits.startsWith('+')) refuse(400, 'Only digits are taken here');
    const items = scenario.dialer.campaignDoNotCall.get(campaignId) ?? [];
    // This check comes before the limit, so a number that is already listed is accepted even when
    // the list is full. With 999 entries a new number still fits, with 1000 it is refused.
    if (items.includes(digits)) return json({});
    if (items.length >= DO_NOT_CALL_LIMIT) refuse(403, 'The list is full');
    scenario.dialer.campaignDoNotCall.set(campaignId, [...items, digits]);
    return json({});
  });

  /** Returns the notes of all records that contain one of the requested phone numbers. */
  addRoute(service, 'GET', `${endpoints.getCampaignsApiUrl}/campaignAttributes`, (request) => {
    const requestedPhones = readQuery(request, { phones: textList }).phones;
    // Requested and stored numbers both go through digitsOf, so they are compared in the same
    // form.
    const requestedDigits = new Set(requestedPhones.map(digitsOf));
    const isRequested = ({ phones }: ListRow) =>
      phones.some((phone) => requestedDigits.has(digitsOf(phone)));
    const lists = [...scenario.dialer.recordLists.values()];
    // Gives one entry per matching row, even if several of its phones match, dated with the
    // creation of the row's list. Rows without notes are left out.
    const attributes = lists.flatMap(({ rows, createdAt }) =>
      rows
        .filter((row) => row.notes.length > 0 && isRequested(row))
        .map(({ notes }) => ({ date: createdAt.toISOString(), campaignNotes: notes.join(';') })),
    );
    return json(attributes);
  });
}
