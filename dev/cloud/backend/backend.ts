import { offerMedia } from '../media/media.ts';
import { type Service } from '../service.ts';
import { offerCampaigns } from './campaigns.ts';
import { offerCommunications } from './communications.ts';
import { offerConfiguration } from './configuration.ts';
import { offerContacts } from './contacts.ts';
import { offerDispositions } from './dispositions.ts';
import { offerDoNotCall } from './do-not-call.ts';
import { offerHeader } from './header.ts';
import { offerInteractions } from './interactions.ts';
import { offerMessages } from './messages.ts';
import { offerNumbers } from './numbers.ts';
import { offerProfile } from './profile.ts';
import { offerRealtime } from './realtime.ts';
import { offerRecordLists } from './record-lists.ts';
import { offerRoles } from './roles.ts';
import { offerStatistics } from './statistics.ts';
import { offerStatuses } from './statuses.ts';
import { offerTokens } from './token-endpoint.ts';
import { offerUsers } from './users.ts';
import { offerWorkgroups } from './workgroups.ts';

/** Registers the handlers for all REST endpoints of the backend. */
export function offerBackend(service: Service): void {
  const parts = [
    offerTokens,
    offerConfiguration,
    offerRealtime,
    offerNumbers,
    offerInteractions,
    offerContacts,
    offerCommunications,
    offerMessages,
    offerMedia,
    offerUsers,
    offerProfile,
    offerRoles,
    offerWorkgroups,
    offerStatuses,
    offerCampaigns,
    offerDispositions,
    offerRecordLists,
    offerDoNotCall,
    offerHeader,
    offerStatistics,
  ];
  parts.forEach((offerPart) => offerPart(service));
}
