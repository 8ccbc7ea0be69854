import { findOwner } from '../scenario/call-owner.ts';
import { talkTimeOf, timesOf } from '../scenario/call-times.ts';
import { campaignStates } from '../scenario/campaigns.ts';
import {
  dispositions,
  dispositionsById,
  type SystemDisposition,
  systemDispositions,
} from '../scenario/dispositions.ts';
import { type Call, type CallOutcome, type CallOrigin } from '../scenario/journal.ts';
import { nameWorkgroup, type Scenario } from '../scenario/scenario.ts';
import { type StatusSpan } from '../scenario/status-history.ts';
import { presences } from '../scenario/statuses.ts';
import { Moment } from './functions.ts';
import { type Row } from './query.ts';

/** Means "no employee", "no campaign" or "no workgroup". Null is only used in rows with totals. */
export const EMPTY_GUID = '00000000-0000-0000-0000-000000000000';

const origins: Record<CallOrigin, number> = {
  incoming: 1,
  outgoing: 2,
  callback: 3,
  internal: 4,
  outcamp: 5,
};
const finalStatuses: Record<CallOutcome, number> = {
  connected: 1,
  missed: 2,
  noAnswer: 3,
  voiceMail: 4,
  dropped: 5,
};
const roles = { owner: 1, consultant: 2, merged: 3, transferReceiver: 4, voicemailReceiver: 5 };
const attemptedDispositions = systemDispositions
  .filter(({ isDialed }) => isDialed)
  .map(({ id }) => id);

/**
 * Returns the dialer's disposition for a campaign call. For other calls, derives a disposition from
 * the outcome.
 */
export const dispositionOf = ({
  campaign,
  outcome,
  origin,
  agents,
  outsiders,
  workgroupGuid,
}: Call): SystemDisposition => {
  const disposition = dispositionsById.get(campaign?.systemDispositionId ?? '');
  if (disposition) return disposition;
  if (outcome === 'connected') return dispositions.connected;
  if (origin === 'outgoing' || origin === 'outcamp') return dispositions.noAnswer;
  if (workgroupGuid) return dispositions.abandonedInQueue;
  return agents.length + outsiders.length > 0
    ? dispositions.agentDidNotAnswer
    : dispositions.noAgentRoute;
};

/**
 * Returns the id of the call's owner, followed by the guids of all other agents who talked. If the
 * call has no owner in the company, the first id is `EMPTY_GUID`.
 */
export function listEmployees(call: Call): string[] {
  const owner = findOwner(call);
  const connected = call.agents.filter(({ wasConnected }) => wasConnected).map(({ guid }) => guid);
  return [...new Set([owner && !owner.isOutside ? owner.id : EMPTY_GUID, ...connected])];
}

/** `from` and `to` are in milliseconds since 1970. */
export type Period = { from: number; to: number; timezone: string };

/** Thresholds for reports, in seconds. Both have default values. */
export type Limits = { serviceLevelSec?: number; effectiveDurationSec?: number };

const toPerson = ({ users }: Scenario, guid: string) => {
  const user = users.get(guid);
  return {
    assigned_agent_first_name: user?.firstName ?? '',
    assigned_agent_last_name: user?.lastName ?? '',
  };
};

const UNKNOWN_DATE = '1970-01-01T00:00:00Z';

function toCampaign({ dialer, formerNames }: Scenario, id: string) {
  const campaign = dialer.campaigns.get(id);
  const archived = dialer.archived.get(id);
  const state = campaign?.state ?? 'Archived';
  return {
    campaign_id: id,
    campaign_name: campaign?.uniqueName ?? archived?.name ?? formerNames.get(id) ?? '',
    campaign_state_id: campaignStates.indexOf(state),
    campaign_state_name: state,
    campaign_created: campaign?.created ?? archived?.whenArchived ?? UNKNOWN_DATE,
  };
}

/**
 * Creates the report row for a call. The row contains the name of the first employee, and the total
 * talk time of all `employees`.
 */
export function toCallRow(
  scenario: Scenario,
  call: Call,
  timezone: string,
  limits: Limits,
  employees: string[],
): Row {
  const times = timesOf(call);
  const [employee = EMPTY_GUID] = employees;
  const connected = call.agents.filter(({ wasConnected }) => wasConnected);
  const talkTimes = connected
    .filter(({ guid }) => employees.includes(guid))
    .map((agent) => talkTimeOf(call, agent));
  return {
    ...toPerson(scenario, employee),
    ...toCampaign(scenario, call.campaign?.id ?? EMPTY_GUID),
    assigned_agent_guid: employee,
    assigned_agent_id: employee,
    business_number: call.businessNumber,
    all_workgroup_ids: call.workgroupGuid ?? EMPTY_GUID,
    assigned_workgroup_name: nameWorkgroup(scenario, call.workgroupGuid),
    time_with_tz: new Moment(call.at.getTime(), timezone),
    origin: origins[call.origin],
    origin_outbound: [origins.outgoing, origins.outcamp],
    final_status: finalStatuses[call.outcome ?? 'missed'],
    final_status_missed: [finalStatuses.missed, finalStatuses.noAnswer, finalStatuses.voiceMail],
    connected_agents_ids: connected.map(({ guid }) => guid),
    connected_agents_call_roles: connected.map(({ role }) => roles[role]),
    connected_group_guids: call.answeredAt ? [call.workgroupGuid ?? EMPTY_GUID] : [],
    terminated_reason: dispositionOf(call).id,
    connect_dispositions: [dispositions.connected.id],
    attempted_dispositions: attemptedDispositions,
    agent_disposition: call.campaign?.agentDispositionId ?? null,
    duration: times.total,
    talk_time: times.talk,
    agent_talk_time: talkTimes.reduce((sum, seconds) => sum + seconds, 0),
    hold_time: times.hold,
    handle_time: times.handle,
    preview_time: times.preview,
    wrapup_time: times.wrapUp,
    client_transfer_time: times.transfer,
    total_client_waiting_time: times.wait,
    billed_seconds: call.origin === 'internal' ? 0 : times.talk + times.hold,
    charged_billed_seconds: 0,
    service_level_threshold: limits.serviceLevelSec ?? 20,
    effective_threshold: limits.effectiveDurationSec ?? 30,
  };
}

/** Creates the report row for a period that a user spent in one status. */
export function toStatusRow(scenario: Scenario, span: StatusSpan, period: Period): Row {
  const status = scenario.statuses.catalog.find(({ id }) => id === span.statusId);
  const toMoment = (at: number) => new Moment(at, period.timezone);
  return {
    ...toPerson(scenario, span.userGuid),
    agent_id: span.userGuid,
    session_id: span.sessionId,
    state_start_ts: toMoment(span.start),
    state_end_ts: toMoment(span.end),
    state_duration: Math.round((span.end - span.start) / 1000),
    status_in: span.statusId,
    system_presence: presences.indexOf(status?.presence ?? 'offline'),
    from_time: toMoment(period.from),
    to_time: toMoment(period.to),
  };
}
