import { DateTime } from 'luxon';
import { timesOf } from '../scenario/call-times.ts';
import { type Call, type CallOutcome, type CallOrigin } from '../scenario/journal.ts';
import { type Scenario } from '../scenario/scenario.ts';
import { type StatusSpan } from '../scenario/status-history.ts';
import { type Presence } from '../scenario/statuses.ts';
import { type Row } from './query.ts';

/** Stands for no employee, campaign or workgroup; only total rows have no value there. */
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
const roles = { owner: 1, consultant: 2, merged: 3, transferReceiver: 4 };
const presences: Presence[] = [
  'available',
  'dnd',
  'onCall',
  'wrapUp',
  'outboundCallsOnly',
  'offline',
];

const CONNECTED = 18;
const NO_ANSWER = 12;
const ABANDONED_IN_QUEUE = 16;
/** Nobody outside was called in these cases. */
const neverDialled = [0, 1, 2, 3, 4, 5, 6, 8, 11, 15, 19, 20];

/** The dialer's disposition; for other calls what it would have been. */
export const dispositionOf = ({ campaign, outcome, origin }: Call): number => {
  if (campaign?.systemDispositionId) return Number(campaign.systemDispositionId);
  if (outcome === 'connected') return CONNECTED;
  return origin === 'incoming' ? ABANDONED_IN_QUEUE : NO_ANSWER;
};

/** A group's call that nobody took belongs to nobody. */
export const findOwner = ({ agents, answeredAt, workgroupGuid }: Call) =>
  answeredAt || !workgroupGuid ? agents[0] : undefined;

export type Limits = { serviceLevelSec?: number; effectiveDurationSec?: number };

const toPerson = ({ users }: Scenario, guid: string) => {
  const user = users.get(guid);
  return {
    assigned_agent_first_name: user?.firstName ?? '',
    assigned_agent_last_name: user?.lastName ?? '',
  };
};

function toCampaign({ dialer }: Scenario, id: string) {
  const campaign = dialer.campaigns.get(id);
  const archived = dialer.archived.get(id);
  return {
    campaign_id: id,
    campaign_name: campaign?.uniqueName ?? archived?.name ?? '',
    campaign_state_id: campaign ? 1 : 0,
    campaign_state_name: campaign?.state ?? 'Archived',
    campaign_created: DateTime.fromISO(campaign?.created ?? archived?.whenArchived ?? '1970-01-01'),
  };
}

/** A call as the statistics service knows it. */
export function toCallRow(scenario: Scenario, call: Call, timezone: string, limits: Limits): Row {
  const times = timesOf(call);
  const owner = findOwner(call)?.guid ?? EMPTY_GUID;
  const connected = call.agents.filter(({ wasConnected }) => wasConnected);
  const workgroup = scenario.workgroups.find(({ guid }) => guid === call.workgroupGuid);
  return {
    ...toPerson(scenario, owner),
    ...toCampaign(scenario, call.campaign?.id ?? EMPTY_GUID),
    assigned_agent_guid: owner,
    assigned_agent_id: owner,
    business_number: call.businessNumber,
    all_workgroup_ids: workgroup?.guid ?? EMPTY_GUID,
    assigned_workgroup_name: workgroup?.name ?? '',
    time_with_tz: DateTime.fromJSDate(call.at, { zone: timezone }),
    origin: origins[call.origin],
    origin_outbound: [origins.outgoing, origins.outcamp],
    final_status: finalStatuses[call.outcome ?? 'missed'],
    final_status_missed: [finalStatuses.missed, finalStatuses.noAnswer, finalStatuses.voiceMail],
    connected_agents_ids: connected.map(({ guid }) => guid),
    connected_agents_call_roles: connected.map(({ role }) => roles[role ?? 'owner']),
    connected_group_guids: workgroup && call.answeredAt ? [workgroup.guid] : [],
    terminated_reason: dispositionOf(call),
    connect_dispositions: [CONNECTED],
    attempted_dispositions: scenario.dialer.systemDispositions
      .map(({ id }) => id)
      .filter((id) => !neverDialled.includes(id)),
    agent_disposition: call.campaign?.agentDispositionId ?? null,
    duration: times.total,
    talk_time: times.talk,
    agent_talk_time: times.talk,
    hold_time: times.hold,
    handle_time: times.handle,
    preview_time: times.preview,
    wrapup_time: times.wrapUp,
    client_transfer_time: times.transfer,
    total_client_waiting_time: times.wait,
    billed_seconds: call.origin === 'internal' ? 0 : times.talk + times.hold,
    charged_billed_seconds: 0,
    service_level_threshold: limits.serviceLevelSec ?? 0,
    effective_threshold: limits.effectiveDurationSec ?? 0,
  };
}

/** A time in a status as the statistics service knows it. */
export function toStatusRow(
  scenario: Scenario,
  span: StatusSpan,
  from: DateTime,
  to: DateTime,
): Row {
  const status = scenario.statuses.catalog.find(({ id }) => id === span.statusId);
  const toTime = (at: number) => DateTime.fromMillis(at, { zone: from.zone });
  return {
    ...toPerson(scenario, span.userGuid),
    agent_id: span.userGuid,
    session_id: span.sessionId,
    state_start_ts: toTime(span.start),
    state_end_ts: toTime(span.end),
    state_duration: Math.round((span.end - span.start) / 1000),
    status_in: span.statusId,
    system_presence: presences.indexOf(status?.presence ?? 'offline'),
    from_time: from,
    to_time: to,
  };
}
