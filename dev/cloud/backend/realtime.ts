import { json } from '../http/router.ts';
import { checkQuery, wholeText } from '../http/shape.ts';
import { lastEventOf, toInteractionData } from '../records/interaction-records.ts';
import { requireLogin, type Service } from '../service.ts';
import { endpoints } from './endpoints.ts';
import { tokenLifetimesInSec } from './tokens.ts';

/** Serves realtime tokens and the list of live calls. Tells pages whether they must reload. */
export function addRealtimeRoutes(service: Service): void {
  const { router, scenario, tokens } = service;

  router.on(
    'GET',
    endpoints.getAblyConfigUrl,
    requireLogin(service, (request, { guid }) => {
      checkQuery(request, { presenceIndex: wholeText });
      const issued = Date.now();
      return json({
        token: tokens.issue('realtime', guid),
        issued,
        expires: issued + tokenLifetimesInSec.realtime * 1000,
        clientId: guid,
      });
    }),
  );

  router.on(
    'GET',
    endpoints.getAuthStateUrl,
    requireLogin(service, (_, { guid }) =>
      json({ need_reload: scenario.pendingReloads.delete(guid) }),
    ),
  );

  router.on(
    'GET',
    `${endpoints.getRtbStatisticsUrl}/api/realtime/calls`,
    requireLogin(service, () => {
      const calls = scenario.journal.liveCalls();
      return json({
        callRequests: calls.map((call) => toInteractionData(scenario, call, lastEventOf(call))),
        currentServerTime: new Date().toISOString(),
      });
    }),
  );
}
