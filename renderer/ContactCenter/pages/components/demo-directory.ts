/*
 * Builds sample users, groups, statuses and phone numbers, and the providers that feed them to the
 * stores and queries of the app. The data is created once, when the module is loaded, and apart
 * from timestamps it is the same each time. Only the edges are replaced: the API services resolve
 * with the sample arrays, and one fake of `RealtimeEventsService` also serves both event tokens.
 */
import type { Provider } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { RealtimeEventsService } from '@core/realtime/realtime-events.service';
import { guidFromNumber } from '@core/utils/guid-utils.model';
import type { BusinessNumber } from '@data/business-numbers/business-number.model';
import type { UsersGroup } from '@data/users-groups/users-group.model';
import { type User, UserRole } from '@data/users/user.model';
import { UsersApiService } from '@data/users/users-api.service';
import { UsersRealtimeService } from '@data/users/users-realtime.service';
import { UsersQuery } from '@data/users/users.query';
import { UsersStore } from '@data/users/users.store';
import { ActiveStatusesRealtimeListener } from '@data/statuses/active-statuses-realtime.listener';
import { ActiveStatusesQuery } from '@data/statuses/active-statuses.query';
import { ActiveStatusesStore } from '@data/statuses/active-statuses.store';
import {
  InnerPresence,
  InnerPresenceLabels,
  type MainStatus,
} from '@data/statuses/main-status.model';
import { MainStatusesApiService } from '@data/statuses/main-statuses-api.service';
import { MainStatusesRealtimeListener } from '@data/statuses/main-statuses-realtime.listener';
import { MainStatusesQuery } from '@data/statuses/main-statuses.query';
import { MainStatusesStore } from '@data/statuses/main-statuses.store';
import { ACTIVE_STATUSES_EVENTS, CATALOG_EVENTS } from '@data/statuses/status-events';
import { NEVER, of } from 'rxjs';

/**
 * Ten first names and nine last names have no common divisor, so a pair recurs only after 90
 * users.
 */
const firstNames = [
  'Ann',
  'Omar',
  'Julia',
  'Marek',
  'Taylor',
  'Ines',
  'Ravi',
  'Zoe',
  'Pedro',
  'Lena',
];
const lastNames = [
  'Weaver',
  'Okafor',
  'Lindt',
  'Marsh',
  'Duarte',
  'Novak',
  'Hale',
  'Brandt',
  'Iyer',
];

/**
 * Positions start at 1. User 91 would be "Omar Okafor" like user 1, so from 91 on the position is
 * appended: "Omar Okafor 91". Every 7th user has no extension and every 50th is deleted, so user
 * 350 is both, which lets the demos show these cases.
 */
const createUser = (position: number): User => ({
  id: position,
  userGuid: guidFromNumber(position),
  login: `user${position}@example.com`,
  email: `user${position}@example.com`,
  first_name: firstNames[position % firstNames.length] ?? '',
  last_name: `${lastNames[position % lastNames.length]}${position > 90 ? ` ${position}` : ''}`,
  extension: position % 7 ? String(100 + position) : undefined,
  phones: ['+15550100142', '+15550100143'],
  role: UserRole.TenantAdmin,
  roleName: 'Administrator',
  timezone_id: '',
  is_me: false,
  is_supervisor: true,
  is_legacy: false,
  is_deleted: position % 50 === 0,
  created_at: new Date().toISOString(),
  non_us_country: false,
  disableSelfResetPassword: false,
  managerResetsPasswordMode: '',
});

/** As many users as in a large company, so that slow components are noticeable. */
export const demoUsers = Array.from({ length: 5000 }, (_, index) => createUser(index + 1));

/**
 * The groups don't overlap: Sales has users 1 to 4, Support 5 to 8 and Billing 9 to 12.
 */
export const demoGroups: UsersGroup[] = ['Sales', 'Support', 'Billing'].map((name, index) => ({
  id: index,
  guid: name,
  name,
  members: demoUsers.slice(index * 4, index * 4 + 4),
}));

/**
 * The ids count from 1 in the order of `InnerPresence`, and only the first two statuses can be
 * selected by hand.
 */
export const demoStatuses: MainStatus[] = Object.values(InnerPresence).map((presence, index) => ({
  id: guidFromNumber(index + 1),
  name: InnerPresenceLabels[presence],
  systemPresence: presence,
  selectable: index < 2 ? 'selectable' : 'automatic',
  isSystem: true,
  isDeleted: false,
}));

export const createNumber = (number: string, label: string): BusinessNumber => ({
  number,
  label,
  mayCall: true,
  mayText: true,
  smsMode: 'Enabled',
  numberMessagingVerified: true,
  isMmsEnabled: true,
  isTollFree: false,
});

/**
 * Only the first 100 users get an active status. `s` is a number from 1 to the count of statuses,
 * as text: user 1 gets '1', user 2 gets '2', and after the last status it starts again at '1'.
 */
const statusesEvent = {
  agents: demoUsers.slice(0, 100).map(({ userGuid }, index) => ({
    id: userGuid,
    s: String((index % demoStatuses.length) + 1),
    lc: new Date().toISOString(),
  })),
};

/** Provides `demoUsers` and `demoStatuses`, because the demo pages have no backend. */
export const demoDirectory: Provider[] = [
  UsersQuery,
  UsersStore,
  UsersRealtimeService,
  ActiveStatusesQuery,
  ActiveStatusesStore,
  ActiveStatusesRealtimeListener,
  MainStatusesQuery,
  MainStatusesStore,
  MainStatusesRealtimeListener,
  { provide: UsersApiService, useValue: { getAll: async () => demoUsers } },
  {
    provide: MainStatusesApiService,
    useValue: { getAll: async () => ({ updated: '2026-01-01', statuses: demoStatuses }) },
  },
  { provide: ConfigStateQuery, useValue: { $userGuid: of(''), $usersBatchLimit: of(100) } },
  { provide: ACTIVE_STATUSES_EVENTS, useExisting: RealtimeEventsService },
  { provide: CATALOG_EVENTS, useExisting: RealtimeEventsService },
  {
    provide: RealtimeEventsService,
    useValue: {
      missedEvents$: NEVER,
      // Emits the whole event as soon as someone subscribes, then completes, so the statuses don't
      // change afterwards.
      subscribeForActiveStatuses: () => of(statusesEvent),
      // Neither emits nor completes, so the status catalog stays as `getAll` returned it.
      subscribeForMainStatuses: () => NEVER,
      subscribeForContactUpdates: () => NEVER,
    },
  },
];
