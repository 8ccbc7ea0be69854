import type { Provider } from '@angular/core';
import {
  BusinessNumbersApiService,
  HttpBusinessNumbersApiService,
} from './business-numbers/business-numbers-api.service';
import { CampaignsApiService, HttpCampaignsApiService } from './campaigns/campaigns-api.service';
import {
  CommunicationsApiService,
  HttpCommunicationsApiService,
} from './communications/communications-api.service';
import {
  DispositionsApiService,
  HttpDispositionsApiService,
} from './dispositions/dispositions-api.service';
import { ContactsApiService, HttpContactsApiService } from './interactions/contacts-api.service';
import {
  FdncSettingsApiService,
  HttpFdncSettingsApiService,
} from './fdnc-settings/fdnc-settings-api.service';
import {
  HttpInteractionsApiService,
  InteractionsApiService,
} from './interactions/interactions-api.service';
import {
  HttpRealtimeSnapshotApiService,
  RealtimeSnapshotApiService,
} from './live-calls/realtime-snapshot-api.service';
import { HttpMessagesApiService, MessagesApiService } from './messages/messages-api.service';
import {
  HttpRecordListsApiService,
  RecordListsApiService,
} from './record-lists/record-lists-api.service';
import { HttpRolesApiService, RolesApiService } from './roles/roles-api.service';
import {
  HttpSupervisorStatisticsApiService,
  SupervisorStatisticsApiService,
} from './statistics/supervisor-statistics-api.service';
import {
  ActiveStatusesApiService,
  HttpActiveStatusesApiService,
} from './statuses/active-statuses-api.service';
import {
  HttpMainStatusesApiService,
  MainStatusesApiService,
} from './statuses/main-statuses-api.service';
import { HttpTdncApiService, TdncApiService } from './tdnc/tdnc-api.service';
import { HttpProfileApiService, ProfileApiService } from './user-details/profile-api.service';
import {
  HttpUserDetailsApiService,
  UserDetailsApiService,
} from './user-details/user-details-api.service';
import {
  HttpUsersGroupsApiService,
  UsersGroupsApiService,
} from './users-groups/users-groups-api.service';
import { HttpUsersApiService, UsersApiService } from './users/users-api.service';

/** Provides the data layer's API services, which send requests to the cloud service. */
export const dataProviders: Provider[] = [
  { provide: ActiveStatusesApiService, useClass: HttpActiveStatusesApiService },
  { provide: BusinessNumbersApiService, useClass: HttpBusinessNumbersApiService },
  { provide: CampaignsApiService, useClass: HttpCampaignsApiService },
  { provide: CommunicationsApiService, useClass: HttpCommunicationsApiService },
  { provide: ContactsApiService, useClass: HttpContactsApiService },
  { provide: DispositionsApiService, useClass: HttpDispositionsApiService },
  { provide: FdncSettingsApiService, useClass: HttpFdncSettingsApiService },
  { provide: InteractionsApiService, useClass: HttpInteractionsApiService },
  { provide: MainStatusesApiService, useClass: HttpMainStatusesApiService },
  { provide: MessagesApiService, useClass: HttpMessagesApiService },
  { provide: ProfileApiService, useClass: HttpProfileApiService },
  { provide: RealtimeSnapshotApiService, useClass: HttpRealtimeSnapshotApiService },
  { provide: RecordListsApiService, useClass: HttpRecordListsApiService },
  { provide: RolesApiService, useClass: HttpRolesApiService },
  { provide: SupervisorStatisticsApiService, useClass: HttpSupervisorStatisticsApiService },
  { provide: TdncApiService, useClass: HttpTdncApiService },
  { provide: UserDetailsApiService, useClass: HttpUserDetailsApiService },
  { provide: UsersApiService, useClass: HttpUsersApiService },
  { provide: UsersGroupsApiService, useClass: HttpUsersGroupsApiService },
];
