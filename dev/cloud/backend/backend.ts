import { addMediaRoutes } from '../media/media.ts';
import { type Service } from '../service.ts';
import { addCampaignRoutes } from './campaigns.ts';
import { addCommunicationRoutes } from './communications.ts';
import { addConfigurationRoutes } from './configuration.ts';
import { addContactRoutes } from './contacts.ts';
import { addDispositionRoutes } from './dispositions.ts';
import { addDoNotCallRoutes } from './do-not-call.ts';
import { addHeaderRoutes } from './header.ts';
import { addInteractionRoutes } from './interactions.ts';
import { addMessageRoutes } from './messages.ts';
import { addBusinessNumberRoutes } from './numbers.ts';
import { addProfileRoutes } from './profile.ts';
import { addRealtimeRoutes } from './realtime.ts';
import { addRecordListRoutes } from './record-lists.ts';
import { addRoleRoutes } from './roles.ts';
import { addStatisticsRoutes } from './statistics.ts';
import { addStatusRoutes } from './statuses.ts';
import { addTokenRoutes } from './token-endpoint.ts';
import { addUserRoutes } from './users.ts';
import { addWorkgroupRoutes } from './workgroups.ts';

export function addBackendRoutes(service: Service): void {
  const parts = [
    addTokenRoutes,
    addConfigurationRoutes,
    addRealtimeRoutes,
    addBusinessNumberRoutes,
    addInteractionRoutes,
    addContactRoutes,
    addCommunicationRoutes,
    addMessageRoutes,
    addMediaRoutes,
    addUserRoutes,
    addProfileRoutes,
    addRoleRoutes,
    addWorkgroupRoutes,
    addStatusRoutes,
    addCampaignRoutes,
    addDispositionRoutes,
    addRecordListRoutes,
    addDoNotCallRoutes,
    addHeaderRoutes,
    addStatisticsRoutes,
  ];
  parts.forEach((addRoutes) => addRoutes(service));
}
