/*
 * Answers requests about dispositions under one base path. The built-in ones come from an imported
 * list and are only read here. The agents' own ones live in `scenario.dialer.agentDispositions`,
 * which the POST and PUT routes change in place, so a later GET shows the change.
 */
import { randomUUID } from 'node:crypto';
import { json, Refusal } from '../http/router.ts';
import { flag, oneOf, optional, readBody, readQuery, record, text } from '../http/shape.ts';
import { campaignMode, isOfferedIn } from '../scenario/campaigns.ts';
import { systemDispositions } from '../scenario/dispositions.ts';
import { addRoute, type Service } from '../service.ts';
import { endpoints } from './endpoints.ts';

const base = `${endpoints.getCampaignsApiUrl}/dispositions`;

/** Handles requests for the dialer's built-in dispositions and for the company's own. */
export function addDispositionRoutes(service: Service): void {
  const { scenario } = service;

  addRoute(service, 'GET', `${base}/system`, (request) => {
    const { mode } = readQuery(request, { mode: optional(campaignMode) });
    // Without a mode in the query, the filter keeps the whole built-in list.
    const offered = systemDispositions.filter(
      (disposition) => !mode || isOfferedIn(mode, disposition),
    );
    return json(
      offered.map(({ id, name, isConfigurable }) => ({
        id,
        name,
        type: 'System',
        configurable: isConfigurable,
      })),
    );
  });

  addRoute(service, 'GET', `${base}/agent`, () =>
    json(
      scenario.dialer.agentDispositions.map(({ guid, name }) => ({ guid, name, type: 'Agent' })),
    ),
  );

  addRoute(service, 'POST', `${base}/agent`, (request) => {
    // Trimming comes before the check, so a name made of spaces counts as empty and is refused
    // with 400.
    const name = readBody(request, record({ name: text })).name.trim();
    if (name === '') throw new Refusal(400, { message: 'A disposition needs a name' });
    const guid = randomUUID();
    scenario.dialer.agentDispositions.push({ guid, name });
    return json({ createdId: guid });
  });

  const replacement = record({
    id: text,
    guid: text,
    name: text,
    type: oneOf('Agent'),
    configurable: optional(flag),
  });
  addRoute(service, 'PUT', `${base}/agent/:id`, (request) => {
    const { guid, name } = readBody(request, replacement);
    // The guid in the body picks the entry, but it must also equal the id in the path. A mismatch
    // ends in 404 before anything is renamed.
    const disposition = scenario.dialer.agentDispositions.find((own) => own.guid === guid);
    if (!disposition || guid !== request.params['id']) {
      throw new Refusal(404, { message: `There is no disposition ${guid}` });
    }
    // Changes the stored object itself, so nothing has to be written back to the array.
    disposition.name = name.trim();
    return json({});
  });
}
