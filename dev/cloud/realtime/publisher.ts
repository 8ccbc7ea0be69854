/*
 * Connects the simulated company to the realtime hub. publishEvents listens to the scenario's
 * events, converts their data to the records that pages expect, and publishes them to the whole
 * company, to supervisors or to one user. In the other direction, mayAttach decides which channels
 * a page may join, and sendStatusesOnPresence supplies the statuses when a page enters the right
 * channel. The functions keep no state; they read the scenario when called.
 */
import { randomUUID } from 'node:crypto';
import { toContactEventRecord } from '../records/contact-records.ts';
import { toInteractionData } from '../records/interaction-records.ts';
import { toCatalogEvent, toStatusBatch } from '../records/status-records.ts';
import { toUserEventRecord } from '../records/user-records.ts';
import { rightsOf, scopesOf } from '../scenario/rights.ts';
import { type ContactsChange, type Scenario, type UsersChange } from '../scenario/scenario.ts';
import { restoreStatus } from '../scenario/status-changes.ts';
import { type RealtimeHub } from './hub.ts';

const CONTACTS_CHANGED = 1;
const CONTACTS_IMPORTED = 2;
/** With more statuses, a message could exceed the realtime service's limit of 64 kB. */
const STATUSES_PER_MESSAGE = 400;

/**
 * Publishing and the check in mayAttach both use these names. A name built elsewhere could differ,
 * and its messages would reach nobody.
 */
export const channelNames = {
  data: (idx: number) => `rts_tenant:${idx}`,
  supervisorData: (idx: number) => `rts_tenant:stat:${idx}`,
  tenant: (idx: number) => `tenant_${idx}`,
  user: (idx: number, guid: string) => `tenant_${idx}:user_${guid}`,
};
/**
 * Matches names such as "rts_global1" and "uns_global12". The anchors keep longer names that
 * merely contain one of these from passing.
 */
const presenceChannel = /^(rts|uns)_global\d+$/;
const statusesPresenceChannel = /^uns_global\d+$/;

/**
 * Users may subscribe to the company's channels and to their own. The channel `supervisorData` is
 * only for supervisors.
 */
export function mayAttach(scenario: Scenario, userGuid: string, channel: string): boolean {
  const { idx } = scenario.tenant;
  const user = scenario.users.get(userGuid);
  if (!user) return false;
  // Decided before the general list, so that a user without the right is refused here.
  if (channel === channelNames.supervisorData(idx)) {
    return rightsOf(scenario, user)('view', 'contactcenter:supervisor');
  }
  // The last name contains the user's own guid, so another user's channel doesn't match.
  const allowedChannels = [
    channelNames.data(idx),
    channelNames.tenant(idx),
    channelNames.user(idx, userGuid),
  ];
  return allowedChannels.includes(channel) || presenceChannel.test(channel);
}

/**
 * Called when a user enters a presence channel. If it's the channel for statuses, restores the
 * status that the user had before going offline, and sends the statuses of all users, because the
 * page can't request them.
 */
export function sendStatusesOnPresence(
  scenario: Scenario,
  hub: RealtimeHub,
  userGuid: string,
  channel: string,
): void {
  // Entering an "rts_global" channel is allowed, but has no effect here.
  if (!statusesPresenceChannel.test(channel)) return;
  // Comes before the statuses are read, so that the batches include the restored one.
  restoreStatus(scenario, userGuid);
  const userChannel = channelNames.user(scenario.tenant.idx, userGuid);
  const guids = [...scenario.statuses.active.keys()];
  // With 1000 statuses, this sends three messages of 400, 400 and 200. They go to the user's own
  // channel, so other users don't receive them.
  for (let start = 0; start < guids.length; start += STATUSES_PER_MESSAGE) {
    const batch = guids.slice(start, start + STATUSES_PER_MESSAGE);
    hub.publish(userChannel, 'status_batch_update', toStatusBatch(scenario, batch));
  }
}

/**
 * Adds listeners and doesn't remove them. Call it once per scenario and hub, since a second call
 * would publish each event twice.
 */
export function publishEvents(scenario: Scenario, hub: RealtimeHub): void {
  const { events } = scenario;
  const publishToAll = (name: string, data: unknown) =>
    hub.publish(channelNames.tenant(scenario.tenant.idx), name, data);

  events.on('communication', (entry, event) => {
    const { idx } = scenario.tenant;
    // Both channels get the same data, converted once, but the hub logs two messages with their
    // own serials.
    const data = { interactionsData: toInteractionData(scenario, entry, event) };
    hub.publish(channelNames.data(idx), 'requests_resolved_event', data);
    hub.publish(channelNames.supervisorData(idx), 'requests_resolved_event', data);
  });

  events.on('messagesLimited', (until) => {
    const { idx } = scenario.tenant;
    const interactionsData = {
      requestGuid: randomUUID(),
      interaction: { evt: 'tooManySmsMmsRequests' },
      rateLimiting: { retryAfter: until.toISOString() },
    };
    for (const channel of [channelNames.data(idx), channelNames.supervisorData(idx)]) {
      hub.publish(channel, 'requests_resolved_event', { interactionsData });
    }
  });

  // A change may lack any of the three lists. A missing one stays undefined, and JSON leaves it
  // out of the message.
  events.on('contacts', ({ created, updated, deleted, isImport }: ContactsChange) =>
    publishToAll('contact_operation_event', {
      ContactOperationEvent: {
        eventType: isImport ? CONTACTS_IMPORTED : CONTACTS_CHANGED,
        createdContacts: created?.map((contact) => toContactEventRecord(scenario, contact)),
        updatedContacts: updated?.map((contact) => toContactEventRecord(scenario, contact)),
        deletedContactIds: deleted?.map(({ id }) => id),
      },
    }),
  );

  // User changes travel under the same event name as contact changes. Pages can tell them apart by
  // the fields: createdUsers instead of createdContacts, for example.
  events.on('users', ({ created, updated, deleted }: UsersChange) =>
    publishToAll('contact_operation_event', {
      ContactOperationEvent: {
        eventType: CONTACTS_CHANGED,
        createdUsers: created?.map((user) => toUserEventRecord(scenario, user)),
        updatedUsers: updated?.map((user) => toUserEventRecord(scenario, user)),
        deletedUserGuids: deleted?.map(({ guid }) => guid),
      },
    }),
  );

  // Sends the user's complete new scopes, not the difference, and only to that user's channel. An
  // unknown guid is skipped.
  events.on('rights', (userGuid) => {
    const user = scenario.users.get(userGuid);
    if (!user) return;
    hub.publish(channelNames.user(scenario.tenant.idx, userGuid), 'auth_event', {
      AuthEvent: { Data: { Scopes: scopesOf(scenario, user) } },
    });
  });

  events.on('statuses', (userGuids) =>
    publishToAll('status_batch_update', toStatusBatch(scenario, userGuids)),
  );
  events.on('statusCatalog', () =>
    publishToAll('statuses_config_update', toCatalogEvent(scenario)),
  );
}
