/*
 * Turns the filters and the search of a report into the nested condition that the request log
 * receives as its `where` variable. One builder serves calls and another one messages; both use
 * small helpers that each handle one filter. Helpers for plain fields return undefined if there is
 * nothing to filter, which drops the field. Helpers for employees and workgroups return an empty
 * object instead, because their results are elements of the `and` array. The constant tables
 * translate the app's own values to the names in the request log.
 */
import type {
  CommunicationRequestState,
  RequestOrigin,
} from '../../communications/communication-request.model';
import { isSystemDispositionId, SystemDispositionId } from '../../dispositions/disposition.model';
import { GENERAL_VOICEMAIL_BOX_ID } from '../../interactions/request.model';
import type { UserFilterSelection } from '../../people/user-filter.model';
import type { WorkgroupsSelection } from '../../users-groups/workgroups-selection.model';
import { getTraceIdGuid, type ReportSearchType } from '../report-search.model';
import type { ReportRequest } from './report-query-params.model';
import { translate } from './translate.model';

/** A filter condition in the format of the request log. Undefined fields are ignored. */
type Condition = Record<string, unknown>;

/**
 * Calls have a name for each origin, which the full `Record` enforces at compile time.
 * `messageOrigins` is partial, because it only covers inbound and outbound.
 */
const callOrigins: Record<RequestOrigin, string> = {
  inbound: 'INCOMING',
  outbound: 'OUTGOING',
  callback: 'CALLBACK',
  internal: 'INTERNAL',
  outcamp: 'OUTCAMP',
};
const messageOrigins: Partial<Record<RequestOrigin, string>> = {
  inbound: 'INBOUND',
  outbound: 'OUTBOUND',
};
const callStates: Partial<Record<CommunicationRequestState, string>> = {
  connected: 'CONNECTED',
  dropped: 'DROPPED',
  missed: 'MISSED',
  noAnswer: 'NO_ANSWER',
  voiceMail: 'VOICE_MAIL',
};

/** The request log has its own names for the system dispositions. */
export const logSystemDispositions: Readonly<Record<SystemDispositionId, string>> = {
  [SystemDispositionId.abandonedQueue]: 'ABANDONED_QUEUE',
  [SystemDispositionId.accessDenied]: 'ACCESS_DENIED',
  [SystemDispositionId.agentAbandoned]: 'AGENT_ABANDONED',
  [SystemDispositionId.agentBusy]: 'AGENT_BUSY',
  [SystemDispositionId.agentDeclined]: 'AGENT_DECLINED',
  [SystemDispositionId.agentDND]: 'AGENT_DND',
  [SystemDispositionId.agentNoResponse]: 'AGENT_NO_RESPONSE',
  [SystemDispositionId.blockedByDNC]: 'BLOCKED_BY_DNC',
  [SystemDispositionId.blockedByFedDNC]: 'BLOCKED_BY_FDNC',
  [SystemDispositionId.callbackRequest]: 'CALLBACK_REQUESTED',
  [SystemDispositionId.callToSelf]: 'CALL_TO_SELF',
  [SystemDispositionId.contactAbandoned]: 'CLIENT_ABANDONED',
  [SystemDispositionId.contactBusy]: 'CLIENT_BUSY',
  [SystemDispositionId.contactNoAnswer]: 'CLIENT_NO_RESPONSE',
  [SystemDispositionId.droppedByContact]: 'DROPPED_BY_CONTACT',
  [SystemDispositionId.handledByCalledUserAgent]: 'HANDLED_BY_CALLED_UA',
  [SystemDispositionId.insufficientFounds]: 'INSUFFICIENT_FUNDS',
  [SystemDispositionId.invalidNumber]: 'WRONG_NUMBER',
  [SystemDispositionId.connected]: 'NORMAL',
  [SystemDispositionId.answeringMachine]: 'ANSWERING_MACHINE',
  [SystemDispositionId.timedOut]: 'TOO_LONG_CONVERSATION',
  [SystemDispositionId.serverError]: 'SERVER_FAILURE',
  [SystemDispositionId.agentNonExistent]: 'AGENT_UNREACHABLE',
  [SystemDispositionId.antispamBlocked]: 'ANTISPAM_BLOCKED',
  [SystemDispositionId.noAgentRoute]: 'NONE',
};

/**
 * An empty selection means the same as no selection. Without the length check, an empty list would
 * be sent as `in: []` instead of leaving the field out.
 */
const isOneOf = (values: readonly unknown[] | undefined) =>
  values?.length ? { in: values } : undefined;

/**
 * A text target is matched as part of the address. An array holds complete addresses, such as the
 * phone numbers found for a searched name, so these have to be equal.
 */
function matchClient({ search }: ReportRequest): Condition | undefined {
  if (search.type !== 'client') return undefined;
  const { target } = search;
  return { address: Array.isArray(target) ? { in: target } : { contains: target } };
}

/**
 * Returns the search text only if the search has the given type. As a request has a single search
 * type, at most one of the conditions built from this function is set, and the builders can call
 * it for each type without checking first. A target that is an array gives undefined.
 */
const getText = ({ search }: ReportRequest, type: ReportSearchType): string | undefined =>
  search.type === type && typeof search.target === 'string' ? search.target : undefined;

const contains = (text: string | undefined) => text && { icontains: text };

/**
 * Matches requests whose list of agents is empty.
 */
const withoutAgents = { agents: { any: false } };
/**
 * One agent from `guids` is enough for a match. Callers check that `guids` isn't empty before they
 * use the result.
 */
const withAgents = (guids: readonly string[]) => ({ agents: { some: { guid: { in: guids } } } });

/**
 * Returns the condition for calls that match at least one option of the filter. Without a filter,
 * all calls match.
 */
const matchCallEmployee = (filter: UserFilterSelection | undefined): Condition => {
  // An empty object is needed here, not undefined: the result becomes an array element, and JSON
  // turns undefined in an array into null. In the condition below, `phone` and `wasConnected` are
  // inside the same `some`, so one and the same agent entry has to fulfil both. Two different
  // agents that each fulfil one of them don't count as a forwarded call.
  if (!filter) return {};
  const { guids, noEmployee, anyPhone, gvm } = filter;
  const forwarded = { and: [{ phone: { neq: null } }, { wasConnected: true }] };
  return {
    or: [
      ...(noEmployee ? [withoutAgents] : []),
      ...(guids.length ? [withAgents(guids)] : []),
      ...(anyPhone ? [{ agents: { some: forwarded } }] : []),
      ...(gvm ? [{ voicemailInfo: { assignedBoxId: { eq: GENERAL_VOICEMAIL_BOX_ID } } }] : []),
    ],
  };
};

/**
 * Only `guids` and `noEmployee` matter for messages; `anyPhone` and `gvm` have no effect. With
 * `noEmployee` and an empty `guids`, the result is just `withoutAgents`. The `or` is only built if
 * both options are set, and without either of them the result is an empty object that restricts
 * nothing.
 */
function matchMessageEmployee(filter: UserFilterSelection | undefined): Condition {
  const { guids = [], noEmployee } = filter ?? {};
  if (noEmployee && guids.length) return { or: [withoutAgents, withAgents(guids)] };
  if (noEmployee) return withoutAgents;
  return guids.length ? withAgents(guids) : {};
}

/**
 * Direct calls are the ones without a workgroup. If they are selected together with workgroups,
 * either condition is enough; if nothing is selected, the empty object matches everything.
 */
function matchWorkgroups(filter: WorkgroupsSelection | undefined): Condition {
  const { guids = [], directCalls } = filter ?? {};
  const withoutWorkgroup = { callInfo: { groups: { any: false } } };
  const withWorkgroup = { callInfo: { groups: { some: { guid: { in: guids } } } } };
  if (directCalls && guids.length) return { or: [withoutWorkgroup, withWorkgroup] };
  if (directCalls) return withoutWorkgroup;
  return guids.length ? withWorkgroup : {};
}

/**
 * Ids that `isSystemDispositionId` doesn't accept are dropped before the lookup, so the table is
 * only read with known ids. For example, `0` and `18` become `NONE` and `NORMAL`.
 */
function matchSystemDispositions(ids: readonly string[] | undefined): Condition | undefined {
  if (!ids?.length) return undefined;
  return { in: ids.filter(isSystemDispositionId).map((id) => logSystemDispositions[id]) };
}

/**
 * The employee and workgroup conditions have to stay in `and` and can't be spread into the object.
 * Both can have an `or` key, and the one for workgroups can have a `callInfo` key, so a spread
 * would overwrite the other conditions with the same key.
 */
export function buildCallCondition(request: ReportRequest): Condition {
  const { filters } = request;
  // For calls the search text can have a prefix: `proxy-1:` followed by a guid is reduced to the
  // guid before the comparison. `buildMessageCondition` compares the text as it is.
  const traceId = getText(request, 'traceId');
  return {
    callInfo: {
      origin: isOneOf(translate(filters.directions, callOrigins, 'origin')),
      businessNumber: isOneOf(filters['business-number']),
      campaignId: isOneOf(filters.campaigns),
      agentDisposition: isOneOf(filters['agent-dispositions']),
      systemDisposition: matchSystemDispositions(filters['system-dispositions']),
    },
    flags: { state: isOneOf(translate(filters.results, callStates, 'request state')) },
    requestGuid: traceId && { eq: getTraceIdGuid(traceId) },
    client: matchClient(request),
    comment: contains(getText(request, 'note')),
    voicemailInfo: { text: contains(getText(request, 'vtt')) },
    and: [matchCallEmployee(filters.employee), matchWorkgroups(filters.workgroups)],
  };
}

/**
 * Uses the same structure as `buildCallCondition`, but with the fields in `messageInfo` and
 * without results, campaigns and dispositions. The message type isn't part of the condition,
 * because it is sent as a variable of its own.
 */
export function buildMessageCondition(request: ReportRequest): Condition {
  const { filters } = request;
  const traceId = getText(request, 'traceId');
  return {
    messageInfo: {
      origin: isOneOf(translate(filters.directions, messageOrigins, 'origin')),
      businessNumber: isOneOf(filters['business-number']),
      text: contains(getText(request, 'message')),
    },
    requestGuid: traceId && { eq: traceId },
    client: matchClient(request),
    comment: contains(getText(request, 'note')),
    and: [matchMessageEmployee(filters.employee), matchWorkgroups(filters.workgroups)],
  };
}
