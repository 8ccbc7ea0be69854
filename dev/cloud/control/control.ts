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

/**
 * The API through which tests and tools control the cloud. Other processes access it through
 * `connectControl`.
 */
export type CloudControl = {
  /** Replaces all data, and clears the traffic rules and the request log. */
  seed: (name: ScenarioName) => void;
  /** Returns the rule's id, which `removeRules` needs. */
  addRule: (rule: TrafficRule) => number;
  /**
   * Removes the rules with these ids, or all rules if `ids` is omitted. If a removed rule was
   * delaying a request, the request continues immediately.
   */
  removeRules: (ids?: number[]) => void;
  /** Returns the logged requests, oldest first. In the path, `*` matches any characters. */
  requests: (path?: string) => LoggedRequest[];
  forgetRequests: () => void;
  /** Returns a valid token, for tests that skip the login pages. */
  issueToken: (request: { email: string; kind: TokenKind }) => string;
  /** Revokes all tokens of these kinds that have been issued so far. */
  refuseTokens: (kinds: TokenKind[]) => void;
  setAccessTokenLifetime: (seconds: number) => void;
  /**
   * Simulates this many events per second, such as a new message or a change to a live call. The
   * default is 0.
   */
  setActivity: (eventsPerSecond: number) => void;
  /** Creates a call that appears in lists but doesn't ring. Returns the call's guid. */
  startCall: (call: StartedCall) => string;
  stepCall: (change: {
    guid: string;
    step: CallStep;
    /** The agent who receives a transferred call or answers a waiting client. */
    agentGuid?: string;
  }) => void;
  /** Delivers a client's message. Attachments without content get a sample picture. */
  receiveMessage: (message: {
    from: string;
    to: string;
    text: string;
    attachments?: { name: string; base64?: string }[];
  }) => void;
  /** Refuses text messages for this many seconds, and notifies all open pages. */
  limitMessages: (limit: { seconds: number }) => void;
  /** Publishes any realtime message, even an invalid one. `data` is sent as JSON. */
  publish: (message: { channel: string; name: string; data: unknown }) => void;
  realtimeClients: () => RealtimeClient[];
  /**
   * Simulates problems of the realtime service. "drop" cuts all connections. "offline" also refuses
   * new connections until "online". "fail" causes a fatal error, so that pages don't reconnect.
   */
  changeRealtime: (change: RealtimeChange) => void;
  /** Changes a user's role. The user's page gets the new rights immediately. */
  changeRole: (change: { userGuid: string; roleId: string }) => void;
  /** Changes a user's status, as the user or a supervisor would. */
  changeStatus: (change: { userGuid: string; statusId: string }) => void;
  /** Changes the configuration document. Pages see the change when they reload the document. */
  changeSettings: (change: Partial<Settings>) => void;
  /** Changes a campaign, as the dialer or a colleague would. Omitted settings stay the same. */
  changeCampaign: (change: { id: string; change: Partial<Campaign> }) => void;
  /** Adds or deletes the company's business numbers. */
  changeNumbers: (change: { add?: string[]; remove?: string[] }) => void;
  /**
   * Simulates that the user's rights changed while the page was closed. The next time that the user
   * opens the page, the page reloads once.
   */
  requireReload: (userGuid: string) => void;
};

const picture = { content: 'pictures/thermostat.png', size: 48_000 };

export type StartedCall = Pick<Call, 'origin' | 'clientNumber' | 'businessNumber'> & {
  agentGuid: string;
  /** Colleagues on the same call as the agent. */
  colleagueGuids?: string[];
  outsiders?: Outsider[];
  /** The workgroup that the client called. Absent if the client called the agent directly. */
  workgroupGuid?: string;
  /** Only for campaign calls. */
  campaignId?: string;
  /** Whether the client waits in the queue until the call is connected. */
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
    refuseTokens: (kinds) => kinds.forEach((kind) => tokens.revoke(kind)),
    setAccessTokenLifetime: (seconds) => {
      tokens.accessLifetimeInSec = seconds;
    },
    setActivity: (eventsPerSecond) => activity.setPace(eventsPerSecond),
    startCall: ({ agentGuid, colleagueGuids = [], campaignId, isWaiting, ...details }) => {
      const call = createCall({
        ...details,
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
