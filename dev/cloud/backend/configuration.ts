/*
 * Builds one configuration object from the scenario and serves it on a single GET route. It is put
 * together anew for each request, because parts of it depend on the user, such as the profile, the
 * scopes and the phone line. Other parts depend on the origin of the request, such as the endpoint
 * addresses and the keys for partner services. The rest comes from the tenant and its settings or
 * is fixed here.
 */
import { json } from '../http/router.ts';
import { toUserRecord } from '../records/user-records.ts';
import { scopesOf } from '../scenario/rights.ts';
import { impersonatorOf, type Scenario } from '../scenario/scenario.ts';
import { type User } from '../scenario/users.ts';
import { addRoute, type Service } from '../service.ts';
import { endpoints } from './endpoints.ts';

const support = 'https://support.brevane.example';

/**
 * The offsets in the names are those of standard time: New York is shown with -05:00 in summer
 * too, when its clocks are at -04:00. The Id is an IANA zone name, from which the offset on a
 * given date can be found.
 */
export const timeZones = [
  { Id: 'America/New_York', Name: '(UTC-05:00) Eastern Time (US & Canada)' },
  { Id: 'America/Chicago', Name: '(UTC-06:00) Central Time (US & Canada)' },
  { Id: 'America/Denver', Name: '(UTC-07:00) Mountain Time (US & Canada)' },
  { Id: 'America/Phoenix', Name: '(UTC-07:00) Arizona' },
  { Id: 'America/Los_Angeles', Name: '(UTC-08:00) Pacific Time (US & Canada)' },
  { Id: 'America/Anchorage', Name: '(UTC-09:00) Alaska' },
  { Id: 'Pacific/Honolulu', Name: '(UTC-10:00) Hawaii' },
  { Id: 'Europe/London', Name: '(UTC+00:00) London, Dublin, Lisbon' },
  { Id: 'Europe/Berlin', Name: '(UTC+01:00) Berlin, Madrid, Rome' },
  { Id: 'Asia/Kolkata', Name: '(UTC+05:30) Mumbai, New Delhi' },
  { Id: 'Australia/Sydney', Name: '(UTC+10:00) Sydney, Melbourne' },
];

/**
 * Whether the page runs in an ordinary browser. There, the host names of partner services don't
 * lead to this cloud, so the page gets no API keys for these services.
 */
const isPlainBrowser = (origin: string): boolean => new URL(origin).hostname === 'localhost';

function createConfiguration(scenario: Scenario, user: User, origin: string): unknown {
  const { tenant, settings, telephony, lines } = scenario;
  // If there is no impersonator, the spread below adds nothing, and the answer has no
  // `managerInfo` key at all.
  const manager = impersonatorOf(scenario, user);
  // A user may have no line, and both SIP fields are then undefined. If several lines belong to
  // the user, the first one found is used.
  const line = [...lines.values()].find(({ userGuid }) => userGuid === user.guid);
  // Origin and path are joined as they are, with no slash put between them, so the addresses lead
  // back to the origin of the request. The keys keep their names from `endpoints`.
  const addresses = Object.entries(endpoints).map(([key, path]) => [key, origin + path]);
  return {
    authInfo: {
      tenantId: tenant.id,
      tenantIdx: tenant.idx,
      accountName: tenant.accountName,
      userId: String(user.id),
    },
    profile: toUserRecord(scenario, user, user, origin),
    ...(manager && { managerInfo: manager }),
    accessControl: { userScopes: scopesOf(scenario, user) },
    endpoints: Object.fromEntries(addresses),
    subscriptionLimits: {
      CreatedDateTime: tenant.createdAt.toISOString(),
      Plan: tenant.plan,
      AllowInternationalCalls: settings.allowsInternationalCalls,
    },
    webPhoneSettings: {
      isEmergencyAddressRequired: settings.isEmergencyAddressRequired,
      emergency: { isEnabled: true },
      webPhoneRingtone: user.ringtone,
      callScreening: false,
      connectionConfig: { telephonyId: telephony.id, webRtcProxies: telephony.proxies },
      webRTCLineConfig: { sipAuthUser: line?.sipUser, sipAuthPwd: line?.sipPassword },
    },
    teamManagementSettings: { userOperationSizeLimit: settings.userOperationSizeLimit },
    instanceSettings: { bulkInviteAgentsMode: 'SharedPassword', campaignNotesEnabled: true },
    voiceRules: { noAnswerAction: settings.noAnswerAction },
    onboardingInfo: { onboardingState: user.onboardingState },
    support: {
      phone: '+18005550199',
      email: 'support@brevane.example',
      salesPhone: '+18005550188',
      salesEmail: 'sales@brevane.example',
      widget: `${support}/call`,
      knowledgeBase: support,
      ...(isPlainBrowser(origin) ? {} : { hubspotPortalId: '4418207' }),
    },
    product: { version: '4.12.0', videoTutorial: `${support}/videos` },
    resellerPolicies: {
      ShowChat: true,
      ShowCallUs: true,
      ShowVideoTutorials: true,
      ShowAboutDialog: true,
      ReferAFriend: true,
    },
    timeZones,
    presenceChannelGranularity: 10,
    analytics: isPlainBrowser(origin) ? {} : { mixpanelToken: 'local-analytics' },
  };
}

/** Serves the configuration document, which the page loads before all other data. */
export function addConfigurationRoutes(service: Service): void {
  // This path is not taken from `endpoints`, because the page learns those addresses from this
  // very answer and has to know this one beforehand.
  const path = '/v4/tenantservice/api/contactcenter/config';
  addRoute(service, 'GET', path, ({ origin }, user) =>
    json(createConfiguration(service.scenario, user, origin)),
  );
}
