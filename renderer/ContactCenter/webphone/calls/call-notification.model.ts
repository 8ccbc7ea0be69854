/*
 * Builds the text and icon of notifications for incoming and campaign calls, with wording that
 * depends on how the call came about.
 */
import { formatPhone } from '@core/utils/phone-utils.model';
import type { CallParty, WebphoneCall } from './webphone-call.model';

const icons = {
  incoming: 'assets/images/webphone/incoming-accepted.png',
  callback: 'assets/images/webphone/callback-accepted.png',
};

export function createIncomingNotification(
  { type, target }: Pick<WebphoneCall, 'type' | 'target'>,
  { number, displayName = number }: CallParty,
  businessNumberLabel = '',
) {
  switch (type) {
    case 'cbk':
      return {
        title: `Call to ${formatPhone(number)}`,
        body: `from widget ${displayName}`,
        icon: icons.callback,
      };
    case 'cc':
      return { title: 'Call from web-site', body: displayName, icon: icons.incoming };
    default:
      // A target without a name is described by the label of the business number. If that is empty
      // too, `trimEnd` removes the space left after the number.
      return {
        title: `Call from ${formatPhone(number)}`,
        body: `to the number ${target.number} ${target.displayName ?? businessNumberLabel}`.trimEnd(),
        icon: icons.incoming,
      };
  }
}

export const createCampaignNotification = (campaignName: string) => ({
  title: `Call from outbound campaign ${campaignName}`,
  icon: icons.incoming,
});
