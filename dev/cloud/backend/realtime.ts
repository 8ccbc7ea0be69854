/*
 * Three GET routes read the shared scenario: one issues a signed realtime token for the current
 * user, one reports a pending reload, and one turns the journal's live calls into records. The
 * reload route also changes state, because reading the mark clears it.
 */
import { json } from '../http/router.ts';
import { checkQuery, wholeText } from '../http/shape.ts';
import { lastEventOf, toInteractionData } from '../records/interaction-records.ts';
import { addRoute, type Service } from '../service.ts';
import { endpoints } from './endpoints.ts';
import { tokenLifetimesInSec } from './tokens.ts';

/** Serves realtime tokens and the list of live calls. Tells pages whether they must reload. */
export function addRealtimeRoutes(service: Service): void {
  const { scenario, tokens } = service;

  addRoute(service, 'GET', endpoints.getAblyConfigUrl, (request, { guid }) => {
    checkQuery(request, { presenceIndex: wholeText });
    // The token takes its own time from a clock that may run ahead to stay unique, so `expires` is
    // never later than the token's real end.
    const issued = Date.now();
    return json({
      token: tokens.issue('realtime', guid),
      issued,
      expires: issued + tokenLifetimesInSec.realtime * 1000,
      clientId: guid,
    });
  });

  addRoute(service, 'GET', endpoints.getAuthStateUrl, (_, { guid }) => {
    // `delete` returns whether the guid was marked, so a mark leads to one reload and the next
    // request gets false.
    const mustReload = scenario.pendingReloads.delete(guid);
    return json({ need_reload: mustReload });
  });

  addRoute(service, 'GET', `${endpoints.getRtbStatisticsUrl}/api/realtime/calls`, () => {
    const calls = scenario.journal.liveCalls();
    return json({
      callRequests: calls.map((call) => toInteractionData(scenario, call, lastEventOf(call))),
      currentServerTime: new Date().toISOString(),
    });
  });
}
