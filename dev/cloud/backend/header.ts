/*
 * Tells the requesting user which notices apply and which identity to use in the chat. Both
 * answers are worked out anew for each request, and nothing is stored.
 */
import { json } from '../http/router.ts';
import { optional, readQuery, text } from '../http/shape.ts';
import { impersonatorOf } from '../scenario/scenario.ts';
import { offsetOf } from '../scenario/time-zones.ts';
import { addRoute, type Service } from '../service.ts';
import { endpoints } from './endpoints.ts';

/** Serves the notices in the application's header and the login data for the support chat. */
export function addHeaderRoutes(service: Service): void {
  addRoute(service, 'GET', endpoints.getNotificationsUrl, (request, user) => {
    const { timezone } = readQuery(request, { timezone: optional(text) });
    // Compares the number in the query with the offset of the user's stored time zone. Without the
    // parameter there is no such notice; text that isn't a number becomes NaN, which equals no
    // offset, so the notice appears.
    const hasOtherClock = timezone !== undefined && Number(timezone) !== offsetOf(user.timezone);
    const lacksAddress = !user.emergencyAddress && !user.isOutsideUs;
    const isImpersonated = impersonatorOf(service.scenario, user) !== null;
    const notices: string[] = [];
    if (hasOtherClock) notices.push('timezone');
    if (lacksAddress) notices.push('emergency');
    if (isImpersonated) notices.push('manage');
    return json(notices);
  });

  addRoute(service, 'GET', endpoints.getHubspotChatConfigUrl, (_, { email, guid }) =>
    json({ email, token: `visitor-${guid}` }),
  );
}
