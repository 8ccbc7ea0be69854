export const RoutePaths = {
  agentWorkplace: 'agent',
  supervisorWorkplace: 'supervisor',
  componentsDemo: 'components',
  legacy: 'legacy',
  reports: 'reports',
  powerDialer: 'dialer',
  members: 'members',
  roles: 'roles',
  profile: 'profile',
  onboarding: 'onboarding',
  statuses: 'statuses',
} as const;

export const OnboardingRoutePaths = {
  welcome: 'welcome',
  steps: 'steps',
  timezone: 'timezone',
  emergency: 'emergency',
} as const;

/** The path segments of pages that exist only in the web console. */
export const LegacyRoutePaths = {
  callFlow: 'callflow',
  account: 'account',
  team: 'team',
  groups: 'groups',
  subscription: 'subscription',
  billing: 'billing',
  info: 'info',
  edit: 'edit',
  view: 'view',
  settings: 'settings',
  numbers: 'numbers',
  api: 'crm-api',
  integrations: 'integrations',
  crm_integrations: 'crm-integrations',
  my: 'my',
} as const;

/** The URL fragments that open a new contact or a new message in the agent workplace. */
export const NEW_CONTACT_FRAGMENT = 'new_contact';
export const NEW_MESSAGE_FRAGMENT = 'new_message';
