import { type TokenKind } from '../backend/tokens.ts';
import { changeUsers } from '../backend/user-changes.ts';
import { type LoggedRequest, type Traffic, type TrafficRule } from '../http/traffic.ts';
import { type RealtimeClient, type RealtimeHub } from '../realtime/hub.ts';
import { Activity } from '../scenario/activity.ts';
import {
  type CallStep,
  createCall,
  putCall,
  stepCall,
  toCallAgent,
  toCampaignPart,
} from '../scenario/calls.ts';
import {
  type Attachment,
  type Call,
  createInboundMessage,
  type Outsider,
} from '../scenario/journal.ts';
import { type Campaign } from '../scenario/campaigns.ts';
import { createBusinessNumber } from '../scenario/company/staff.ts';
import { recordCommunication, replaceScenario, type Settings } from '../scenario/scenario.ts';
import { createScenario, type ScenarioName } from '../scenario/scenarios.ts';
import { changeStatus } from '../scenario/status-changes.ts';
import { type Service } from '../service.ts';

/** What tests and tools may do to the cloud, in its process or, through `connectControl`, from another. */
export type CloudControl = {
  /** Replaces all data, and removes the rules and the log. */
  seed: (name: ScenarioName) => void;
  /** Returns the id by which the rule can be removed. */
  addRule: (rule: TrafficRule) => number;
  /** Without ids all rules are removed. Requests that they delay continue at once. */
  removeRules: (ids?: number[]) => void;
  /** In order of arrival; `*` in the path stands for any run of characters. */
  requests: (path?: string) => LoggedRequest[];
  forgetRequests: () => void;
  /** Returns a valid token, for tests that skip the login pages. */
  issueToken: (request: { email: string; kind: TokenKind }) => string;
  /** Refuses every token of these kinds that was issued so far. */
  refuseTokens: (kinds: TokenKind[]) => void;
  setAccessTokenLifetime: (seconds: number) => void;
  /** Simulates calls and messages of clients. The default is 0 events a second. */
  setActivity: (eventsPerSecond: number) => void;
  /** Creates a call without telephony: it appears in lists and dashboards, but nothing rings. Returns its guid. */
  startCall: (call: StartedCall) => string;
  stepCall: (change: {
    guid: string;
    step: CallStep;
    /** Whom the call is transferred to. */
    agentGuid?: string;
  }) => void;
  /** A client's message arrives. Files without content show one of this cloud's own pictures. */
  receiveMessage: (message: {
    from: string;
    to: string;
    text: string;
    attachments?: { name: string; base64?: string }[];
  }) => void;
  /** Refuses to send messages for a while, and announces it to all clients. */
  limitMessages: (limit: { seconds: number }) => void;
  /** Publishes any realtime message, also a broken one: `data` goes out as JSON text. */
  publish: (message: { channel: string; name: string; data: unknown }) => void;
  realtimeClients: () => RealtimeClient[];
  /** "drop" cuts the connections, "offline" keeps them cut until "online"; "fail" ends them for good. */
  changeRealtime: (change: RealtimeChange) => void;
  /** Changes a user's role. Their client gets the new rights at once. */
  changeRole: (change: { userGuid: string; roleId: string }) => void;
  /** Puts a user into a status, as they or their supervisor would. */
  changeStatus: (change: { userGuid: string; statusId: string }) => void;
  /** Takes effect when a client next loads its configuration. */
  changeSettings: (change: Partial<Settings>) => void;
  /** As the dialer or a colleague would; general settings that are not named stay. */
  changeCampaign: (change: { id: string; change: Partial<Campaign> }) => void;
  /** Business numbers that the company buys and gives up. */
  changeNumbers: (change: { add?: string[]; remove?: string[] }) => void;
  /** Makes the user's client reload when it next starts or asks. */
  requireReload: (userGuid: string) => void;
};

const picture = { content: 'pictures/thermostat.png', size: 48_000 };

export type StartedCall = Pick<Call, 'origin' | 'clientNumber' | 'businessNumber'> & {
  agentGuid: string;
  /** They are on the call together with the agent. */
  colleagueGuids?: string[];
  outsiders?: Outsider[];
  /** Whose members were rung; a call without one went straight to the agent. */
  workgroupGuid?: string;
  /** Of a campaign call. */
  campaignId?: string;
  /** The client waits until the call is connected. */
  isWaiting?: boolean;
};

export type RealtimeChange =
  'drop' | 'offline' | 'online' | 'fail' | 'renewTokens' | 'expireTokens';

export function createControl(
  { scenario, tokens }: Service,
  traffic: Traffic,
  hub: RealtimeHub,
): CloudControl {
  const activity = new Activity(scenario);
  const realtimeChanges: Record<RealtimeChange, () => void> = {
    drop: () => hub.drop(),
    offline: () => hub.setOffline(true),
    online: () => hub.setOffline(false),
    fail: () => hub.fail({ code: 80000, statusCode: 400, message: 'Connection failed' }),
    renewTokens: () => hub.renewTokens(),
    expireTokens: () => hub.expireTokens(),
  };
  return {
    seed: (name) => {
      traffic.removeRules();
      traffic.clearLog();
      replaceScenario(scenario, createScenario(name));
    },
    addRule: (rule) => traffic.addRule(rule),
    removeRules: (ids) => traffic.removeRules(ids),
    requests: (path) => traffic.requests(path),
    forgetRequests: () => traffic.clearLog(),
    issueToken: ({ email, kind }) => {
      const user = [...scenario.users.values()].find((candidate) => candidate.email === email);
      if (!user) throw new Error(`Nobody has the address ${email}`);
      return tokens.issue(kind, user.guid);
    },
    refuseTokens: (kinds) => kinds.forEach((kind) => tokens.refuse(kind)),
    setAccessTokenLifetime: (seconds) => {
      tokens.accessLifetimeInSec = seconds;
    },
    setActivity: (eventsPerSecond) => activity.setPace(eventsPerSecond),
    startCall: ({ agentGuid, colleagueGuids = [], campaignId, isWaiting, ...known }) => {
      const call = createCall({
        ...known,
        agents: [agentGuid, ...colleagueGuids].map((guid) => toCallAgent(guid)),
        ...(isWaiting && { state: 'queued', waitingSince: new Date() }),
        ...(campaignId !== undefined && { campaign: toCampaignPart(campaignId) }),
      });
      putCall(scenario, call, 'initial');
      return call.guid;
    },
    stepCall: ({ guid, step, agentGuid }) => {
      const call = scenario.journal.get(guid);
      if (call?.kind !== 'call') throw new Error(`There is no call ${guid}`);
      stepCall(scenario, call, step, agentGuid);
    },
    receiveMessage: ({ from, to, text, attachments = [] }) => {
      const received = attachments.map(({ name, base64 }): Attachment => {
        const content = base64 === undefined ? picture.content : Buffer.from(base64, 'base64');
        return { name, content, size: base64 === undefined ? picture.size : content.length };
      });
      const message = createInboundMessage(from, to, text, received);
      recordCommunication(scenario, message, 'smsMms');
    },
    limitMessages: ({ seconds }) => {
      scenario.messagesLimitedUntil = new Date(Date.now() + seconds * 1000);
      scenario.events.emit('messagesLimited', scenario.messagesLimitedUntil);
    },
    publish: ({ channel, name, data }) => hub.publish(channel, name, data),
    realtimeClients: () => hub.clients(),
    changeRealtime: (change) => realtimeChanges[change](),
    changeRole: ({ userGuid, roleId }) => {
      const user = scenario.users.get(userGuid);
      if (!user || !scenario.roles.has(roleId)) throw new Error('No such user or role');
      changeUsers(scenario, [{ ...user, roleId }]);
    },
    changeStatus: ({ userGuid, statusId }) => {
      if (!changeStatus(scenario, userGuid, statusId)) throw new Error('No such user or status');
    },
    changeSettings: (change) => {
      scenario.settings = { ...scenario.settings, ...change };
    },
    changeCampaign: ({ id, change }) => {
      const { campaigns } = scenario.dialer;
      const campaign = campaigns.get(id);
      if (!campaign) throw new Error(`There is no campaign ${id}`);
      const generalSettings = { ...campaign.generalSettings, ...change.generalSettings };
      campaigns.set(id, { ...campaign, ...change, generalSettings });
    },
    changeNumbers: ({ add = [], remove = [] }) => {
      const { numbers } = scenario;
      for (const number of add) numbers.set(number, createBusinessNumber(number, 'New number'));
      for (const number of remove) {
        const former = numbers.get(number);
        if (former) numbers.set(number, { ...former, deletedAt: new Date() });
      }
    },
    requireReload: (userGuid) => {
      scenario.pendingReloads.add(userGuid);
    },
  };
}
