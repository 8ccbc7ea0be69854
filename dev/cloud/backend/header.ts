import { json } from '../http/router.ts';
import { optional, readQuery, text } from '../http/shape.ts';
import { managerOf } from '../scenario/scenario.ts';
import { offsetOf } from '../scenario/time-zones.ts';
import { offer, type Service } from '../service.ts';
import { endpoints } from './endpoints.ts';

/** Handles the requests of the application's header: its notices, and the login to the support chat. */
export function offerHeader(service: Service): void {
  offer(service, 'GET', endpoints.getNotificationsUrl, (request, user) => {
    const { timezone } = readQuery(request, { timezone: optional(text) });
    const hasOtherClock = timezone !== undefined && Number(timezone) !== offsetOf(user.timezone);
    const lacksAddress = !user.emergencyAddress && !user.isOutsideUs;
    return json([
      ...(hasOtherClock ? ['timezone'] : []),
      ...(lacksAddress ? ['emergency'] : []),
      ...(managerOf(service.scenario, user) ? ['manage'] : []),
    ]);
  });

  offer(service, 'GET', endpoints.getHubspotChatConfigUrl, (_, { email, guid }) =>
    json({ email, token: `visitor-${guid}` }),
  );
}
