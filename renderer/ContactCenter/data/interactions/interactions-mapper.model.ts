import {
  ContactChannelType,
  type ContactEventChannel,
  type ContactEventContact,
  type ContactEventUser,
} from '@core/realtime/contact-operation-event.model';
import { mapCreatedUser as mapUser } from '../users/user-rules.model';
import { normalizeAddress } from './client-number.model';
import type { ContactApiModel, ContactOperationAnswer } from './contacts-api.model';
import { mapExternalContacts, resolveExternalContacts } from './external-contacts.model';
import type { InteractionDataEvent, RequestUser } from '@core/realtime/interaction-event.model';
import type {
  Interaction,
  InteractionChannel,
  InteractionDraft,
  LastRequest,
} from './interaction.model';
import { type LastRequestContext, mapLastRequest, mapRequestDetails } from './last-request.model';
import {
  createSyntheticInteraction,
  isSyntheticInteractionFor,
} from './synthetic-interaction.model';

export type InteractionsMapperContext = LastRequestContext & {
  readDraft: (id: string) => InteractionDraft | undefined;
};

/** Returns the user's guid for a colleague, and the contact id for a client. */
export function mapId({ contactId, userGuid, state }: ContactApiModel): string {
  const id = userGuid && state === 'internal' ? userGuid : contactId;
  if (!id) throw new Error('interaction id cannot be parsed');
  return id;
}

/** Logs and skips each record that can't be mapped, so that all other records are still shown. */
export function mapRecords<Record, Result>(
  records: readonly Record[] | undefined,
  mapRecord: (record: Record) => Result,
  { getIdForLog }: { getIdForLog: (record: Record) => string | undefined },
): Result[] {
  const results: Result[] = [];
  for (const record of records ?? []) {
    try {
      results.push(mapRecord(record));
    } catch (error) {
      console.error('[InteractionsMapper.mapRecords]: left out', getIdForLog(record), error);
    }
  }
  return results;
}

export function mapContacts(
  records: readonly ContactApiModel[] | undefined,
  context: InteractionsMapperContext,
): Interaction[] {
  return mapRecords(records, (record) => mapOneInteraction(record, context), {
    getIdForLog: ({ contactId, userGuid }) => contactId ?? userGuid,
  });
}

export function mapOneInteraction(
  record: ContactApiModel,
  context: InteractionsMapperContext,
): Interaction {
  const id = mapId(record);
  const request = record.actualInteraction ?? {};
  return {
    id,
    created: record.created ? new Date(record.created) : undefined,
    first_name: record.firstName,
    last_name: record.lastName,
    avatar: record.avatarUrl,
    comment: record.comment,
    userGuid: record.userGuid,
    isAutomatic: record.isAutomatic,
    recentAgents: record.recentAgents,
    channels: getUniqueChannels((record.channels ?? []).map(mapChannel)),
    hasExternalContacts: record.latestResolvedExternalContact !== undefined,
    externalName: record.latestResolvedExternalContact?.fullName,
    externalContacts: mapExternalContacts(record.resolvedExternalContacts),
    draft: context.readDraft(id),
    ...mapLastRequest(request, context),
    ...mapRequestDetails(request),
    requestGuid: request.requestGuid,
    lastInteractedNumber: request.clientAddress || undefined,
    businessNumber: request.businessNumber,
    isInternal: request.callOrigin === 'internal',
    isWidget: request.isWidget,
    widgetAddress: request.widgetAddress,
  };
}

export function mapFromCreateContact(
  answer: ContactOperationAnswer,
  context: InteractionsMapperContext,
): Interaction {
  if (!answer.data) throw new Error('interaction cannot be parsed from the api response');
  const created = answer.data.createdContacts?.[0];
  if (created) return mapOneInteraction(created, context);
  throw new Error('interaction cannot be parsed from the api response. Data is incorrect');
}

/**
 * Returns a copy of `knownInteraction`, updated with the event. If the number has no interaction
 * yet, creates a synthetic one.
 */
export function mapFromRealtimeEvent(
  event: InteractionDataEvent,
  knownInteraction: Interaction | undefined,
  context: LastRequestContext,
): Interaction {
  const request = event.interaction ?? {};
  const previous = knownInteraction ?? createInteractionForEvent(event);
  if (request.evt === 'crmResolved') return mergeExternalContacts(previous, event);

  const lastRequest = mapLastRequest(request, context);
  const requestDetails = mapRequestDetails(request, { isRealtime: true });
  const hasUnsupportedType = !!request.requestType && !lastRequest.lastRequestType;
  if (hasUnsupportedType) throw new Error('unknown type');
  // Avoids spread syntax, because it is slow for large objects. This function runs for each event.
  const updated: Interaction = Object.assign({}, previous, lastRequest, requestDetails, {
    id: mapInteractionId(previous.id, event),
    requestGuid: event.requestGuid,
    recentAgents: { ...previous.recentAgents, ...createAgentTimes(request.users) },
  });
  const isIncomingCallInProgress =
    !!requestDetails.lastCallRealtimeStatus && lastRequest.lastRequestDirection === 'Inbound';
  // An incoming call doesn't move the caller up in the list until the call has ended.
  if (isIncomingCallInProgress) keepPositionInList(updated, previous);
  return updated;
}

/** Keeps the time of the last call or message, because lists are sorted by this time. */
function keepPositionInList(updated: Interaction, previous: Interaction): void {
  if (!previous.lastRequestTime) return;
  const isSameRequest = updated.requestGuid === previous.requestGuid;
  updated.lastRequestTime = previous.lastRequestTime;
  updated.hasServiceTime = isSameRequest && previous.hasServiceTime;
}

function createInteractionForEvent(event: InteractionDataEvent): Interaction {
  const { isWidget, widgetAddress } = event.interaction ?? {};
  return {
    ...createSyntheticInteraction(requireClientAddress(event)),
    isWidget,
    widgetAddress,
  };
}

export function mapCreatedContact(
  record: ContactEventContact,
  context: LastRequestContext,
): Interaction {
  return {
    id: record.ContactId,
    created: new Date(),
    ...mapContactFields(record),
    ...mapContactRequest(record, context),
  };
}

export function mergeInteractionWithUpdate(
  current: Interaction,
  record: ContactEventContact,
  context: LastRequestContext,
): Interaction {
  // Without a last call or message, there is nothing to answer.
  const canBeUnanswered = !!record.actualInteraction;
  return {
    ...current,
    unanswered: canBeUnanswered ? current.unanswered : undefined,
    ...mapContactFields(record),
    ...mapContactRequest(record, context, current.requestGuid),
  };
}

/**
 * Events about contacts lack most details of the last call or message. The stored details are only
 * reset if the event contains a new call or message. Otherwise they are still valid.
 */
function mapContactRequest(
  { actualInteraction: request = {} }: ContactEventContact,
  context: LastRequestContext,
  knownRequestGuid?: string,
): LastRequest {
  const { requestGuid } = request;
  const lastRequest = mapLastRequest(request, context);
  const isNewRequest = requestGuid !== undefined && requestGuid !== knownRequestGuid;
  if (!isNewRequest) return lastRequest;
  return { ...lastRequest, requestGuid, ...mapRequestDetails(request) };
}

export function mapCreatedUser(record: ContactEventUser): Interaction {
  return { ...mapUser(record), id: record.UserGuid, created: new Date() };
}

/** Removes channels that repeat the phone number or e-mail address of an earlier channel. */
export function getUniqueChannels(channels: readonly InteractionChannel[]): InteractionChannel[] {
  return removeRepeatedValues(removeRepeatedValues(channels, 'phone'), 'email');
}

function removeRepeatedValues(
  channels: readonly InteractionChannel[],
  field: 'phone' | 'email',
): InteractionChannel[] {
  const uniqueChannels: InteractionChannel[] = [];
  const seenValues = new Set<string>();
  for (const channel of channels) {
    const value = channel[field];
    const isRepeated = !!value && seenValues.has(value);
    if (!isRepeated) uniqueChannels.push(channel);
    if (value) seenValues.add(value);
  }
  return uniqueChannels;
}

/**
 * Sets `active` on the client's first channel. If the user has chosen another channel for messages,
 * the store corrects `active` later.
 */
function mapChannel(
  { channelId, phone, email, labels }: NonNullable<ContactApiModel['channels']>[number],
  index: number,
): InteractionChannel {
  return {
    channelId,
    active: index === 0,
    phone: phone && normalizeAddress(phone),
    email: email?.trim().toLowerCase(),
    labels,
  };
}

function mapContactFields(record: ContactEventContact) {
  return {
    first_name: record.Name,
    last_name: record.Surname,
    comment: record.Comment,
    channels: (record.ContactRecords ?? []).map(mapEventChannel),
    isAutomatic: record.isAutomatic,
  } satisfies Partial<Interaction>;
}

function mapEventChannel({ Type, RecordId, Value, Labels }: ContactEventChannel) {
  const channel: InteractionChannel = { channelId: RecordId, labels: Labels };
  if (Type === ContactChannelType.PhoneNumber) return { ...channel, phone: Value };
  if (Type === ContactChannelType.Email) return { ...channel, email: Value };
  throw new Error('unknown channel type');
}

function mergeExternalContacts(
  current: Interaction,
  { crmResolvedContacts }: InteractionDataEvent,
): Interaction {
  const externalFields = resolveExternalContacts(
    current.externalContacts,
    crmResolvedContacts?.contacts,
  );
  return {
    ...current,
    ...externalFields,
    isAutomatic: current.isAutomatic && !externalFields.hasExternalContacts,
  };
}

function requireClientAddress({ interaction }: InteractionDataEvent): string {
  if (interaction?.clientAddress) return interaction.clientAddress;
  throw new Error(
    'InteractionsMapper::mapFromRealtimeEvent: event.interaction.clientAddress is null',
  );
}

/**
 * If the number had no contact before and the event contains one, returns the new contact's id.
 * Otherwise returns `id`.
 */
function mapInteractionId(id: string, { interaction, crmResolvedContacts }: InteractionDataEvent) {
  const { evt, clientAddress } = interaction ?? {};
  const isRequestNew = evt === 'initial' || evt === 'smsMms';
  if (!isRequestNew || !crmResolvedContacts || !clientAddress) return id;
  if (!isSyntheticInteractionFor(id, clientAddress)) return id;
  const savedContact = crmResolvedContacts.contacts?.find(({ contactId }) => contactId);
  if (savedContact?.contactId) return savedContact.contactId;
  console.warn("[InteractionsMapper.mapInteractionId]: Synthetic contact can't be resolved:", id);
  return id;
}

/** Maps the guid of each user to the current time. */
function createAgentTimes(users: RequestUser[] = []): Record<string, string> {
  const now = new Date().toISOString();
  const agentTimes: Record<string, string> = {};
  for (const { guid } of users) if (guid) agentTimes[guid] = now;
  return agentTimes;
}
