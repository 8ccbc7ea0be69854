import type { IsoText } from '../utils/iso-text.model';

/**
 * The page's configuration: the tenant, the user, the user's rights and the URLs of all endpoints.
 */
export type ConfigDocument = {
  authInfo: AuthInfo;
  profile: ConfigProfile;
  /** Present only while a manager works on behalf of the tenant. */
  managerInfo?: ManagerInfo;
  accessControl: AccessControlInfo;
  endpoints: Endpoints;
  subscriptionLimits: SubscriptionLimits;
  webPhoneSettings: WebPhoneSettings;
  teamManagementSettings: TeamManagementSettings;
  instanceSettings: InstanceSettings;
  voiceRules: VoiceRules;
  onboardingInfo?: OnboardingInfo;
  support: SupportInfo;
  product: ProductInfo;
  resellerPolicies?: ResellerPolicies;
  timeZones: TimeZone[];
  /** The number of presence channels across which the realtime service spreads the users. */
  presenceChannelGranularity?: number;
  analytics?: { mixpanelToken?: string };
};

export type AuthInfo = {
  tenantId: string;
  /** Identifies the tenant in the names of realtime channels and storage keys. */
  tenantIdx: number;
  accountName: string;
  userId: string;
};

/**
 * The signed-in user. Contains only the fields that the page reads from the configuration.
 * `data/users` defines the complete user.
 */
export type ConfigProfile = {
  id: number;
  userGuid: string;
  login: string;
  email: string;
  first_name: string;
  last_name: string;
  /** A `UserRole`, or the id of a custom role. */
  role: string;
  /** If this is empty, the page uses the time zone of the computer. */
  timezone_id: string;
};

export type ManagerInfo = { managerRole: string; managerUserId: string; managerName: string };

export type AccessControlInfo = { userScopes: string };

export type SubscriptionLimits = {
  /** When the account was created. */
  CreatedDateTime: IsoText;
  Plan: string;
  /** Whether calls may be forwarded to numbers outside country code 1. */
  AllowInternationalCalls?: boolean;
};

export type WebPhoneSettings = {
  isEmergencyAddressRequired: boolean;
  emergency: unknown;
  /** The file name of the selected ringtone. */
  webPhoneRingtone: string;
  callScreening: boolean;
  connectionConfig: WebphoneConnectionConfig;
  webRTCLineConfig: WebRtcLineConfig;
};

export type WebphoneConnectionConfig = {
  telephonyId: string;
  /** Host names with optional ports. The softphone uses the first one that it can reach. */
  webRtcProxies: string[];
};

export type WebRtcLineConfig = { sipAuthUser: string; sipAuthPwd: string };

export type TeamManagementSettings = {
  /** The maximum number of users in a bulk operation. */
  userOperationSizeLimit: number;
};

export type InstanceSettings = { bulkInviteAgentsMode: string; campaignNotesEnabled: boolean };

export const NoAnswerAction = { Disconnect: 0, Hold: 1, Voicemail: 2, CallWaiting: 3 } as const;
export type NoAnswerAction = (typeof NoAnswerAction)[keyof typeof NoAnswerAction];

export type VoiceRules = { noAnswerAction: NoAnswerAction };

export const OnboardingState = {
  NotApplicable: 0,
  NoStepsDone: 1,
  Step1Done: 2,
  Step2Done: 3,
} as const;
export type OnboardingState = (typeof OnboardingState)[keyof typeof OnboardingState];

export type OnboardingInfo = { onboardingState: OnboardingState };

export type SupportInfo = {
  phone: string;
  email: string;
  salesPhone: string;
  salesEmail: string;
  widget: string;
  knowledgeBase: string;
  /** Undefined if there is no support chat. */
  hubspotPortalId?: string;
};

export type ProductInfo = { version: string; videoTutorial: string };

/** Which parts of the user interface the reseller allows. */
export type ResellerPolicies = {
  ShowChat: boolean;
  ShowCallUs: boolean;
  ShowVideoTutorials: boolean;
  ShowAboutDialog: boolean;
  ReferAFriend: boolean;
};

export type TimeZone = { Id: string; Name: string };

/** The base URLs of the backend. API services append their own paths. */
export type Endpoints = Partial<Record<EndpointKey, string>>;

type EndpointKey =
  | 'getAblyConfigUrl'
  | 'getAuthStateUrl'
  | 'getBusinessNumbers'
  | 'getCampaignsApiUrl'
  | 'getCommunicationThreadUrl'
  | 'getContactsCcUrl'
  | 'getContactsUrl'
  | 'getHubspotChatConfigUrl'
  | 'getInteractionsUrl'
  | 'getMessagesUrl'
  | 'getNotificationsUrl'
  | 'getOccupiedExtensions'
  | 'getProfileUrl'
  | 'getRolesUrl'
  | 'getRtbStatisticsUrl'
  | 'getUsageUrl'
  | 'getUsersGroups'
  | 'getUsersUrl'
  | 'instanceSettingsBaseUrl'
  | 'recordListsApiUrl'
  | 'requestsApiBaseUrl'
  | 'setUserRingtone'
  | 'statisticsApiBaseUrl'
  | 'tenantDncListsApiUrl'
  | 'updateEmergencyAddressUrl'
  | 'updateOnboardingInfoUrl'
  | 'updateTimezoneUrl'
  | 'userStatusesUrl';

/** Returns whether the document contains all parts that the page can't work without. */
export const isConfigDocument = <Document extends Partial<ConfigDocument>>(
  document: Document | null,
): document is Document & ConfigDocument =>
  Boolean(document?.authInfo && document.profile && document.accessControl);
