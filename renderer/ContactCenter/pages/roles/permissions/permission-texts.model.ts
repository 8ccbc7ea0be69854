/*
 * Holds the texts of the role pages: labels for the access values, the lists of options that can
 * be edited, and HTML tooltips. The option lists are more than texts. `option-area.model` builds
 * its checkboxes and saved values from them, and `permission-actions.model` uses them to decide
 * what counts as "edit" and as "full". The tooltips are built once, when the module loads, by
 * helpers that wrap each text in a paragraph.
 */
import type {
  AccountAccess,
  ApiIntegrationAccess,
  BasicAccess,
  BusinessNumbersAccess,
  CallsScope,
  InteractionsAccess,
  ReportsAccess,
  SupervisorAccess,
  UserOperation,
} from '@data/roles/role.model';

/**
 * The `Record` type demands a label for each value of the union, here and in the maps below, so a
 * new access value doesn't compile until it has a text.
 */
export const BasicAccessLabels: Readonly<Record<BasicAccess, string>> = {
  none: 'No access',
  view: 'View only',
  edit: 'View & manage',
};

export const SupervisorAccessLabels: Readonly<Record<SupervisorAccess, string>> = {
  none: 'No access',
  full: 'Full access',
};

/**
 * "export" is an extra right and not a kind of report: `resultingReportAction` never returns it.
 */
export const ReportsAccessLabels: Readonly<Record<ReportsAccess, string>> = {
  none: 'No access',
  viewBasic: 'Basic',
  viewAll: 'All',
  export: 'Download reports',
};

export const BusinessNumbersAccessLabels: Readonly<Record<BusinessNumbersAccess, string>> = {
  none: 'No access',
  view: 'Only view',
  add: 'Add new numbers',
  edit: 'Edit number settings',
  delete: 'Delete numbers',
};

/**
 * There is no "none" among the user operations. `membersArea` saves an empty list for "No access"
 * instead.
 */
export const UserOperationLabels: Readonly<Record<UserOperation, string>> = {
  invite: 'Invite new members',
  edit: 'Edit user settings',
  delete: 'Delete members',
  view: 'View members',
};

/**
 * The labels of the two edit rights have no verb, because `apiArea` puts "Edit" in front of them,
 * which gives "Edit Webhooks", for example.
 */
export const ApiIntegrationAccessLabels: Readonly<Record<ApiIntegrationAccess, string>> = {
  none: 'No access',
  view: 'Only view',
  editApiAndKeys: 'API & User keys',
  editWebhooks: 'Webhooks',
};

export const AccountAccessLabels: Readonly<Record<AccountAccess, string>> = {
  none: 'No access',
  view: 'Only view',
  refill: 'Refill minutes',
  editSubscription: 'Subscription & Add-ons',
};

/** The labels of the checkboxes in the role editor. The role viewer uses `AccountAccessLabels`. */
export const AccountOptionLabels: Readonly<Record<AccountAccess, string>> = {
  ...AccountAccessLabels,
  editSubscription: 'Edit Subscription & Add-ons',
};

/**
 * The `SCOPE` tooltip explains these choices in its own words, so a change to the scopes must be
 * made there too.
 */
export const CallsScopeLabels: Readonly<Record<CallsScope, string>> = {
  none: 'No access',
  all: 'All',
  callingGroup: 'Workgroup',
  specificNumbers: 'Specific business numbers',
  personal: 'Personal',
};

/**
 * The `COMM_HISTORY` tooltip repeats the names of the last two choices as plain text. Keep them
 * the same in both places.
 */
export const InteractionsAccessLabels: Readonly<Record<InteractionsAccess, string>> = {
  none: 'No access',
  viewPersonal: 'Scope interactions only',
  viewAll: 'All interactions',
};

// The rights that "View & manage" can include, in the order in which they are shown and saved.
export const NumbersEditOptions = ['edit', 'add', 'delete'] as const;
/**
 * `as const` keeps the exact values as types, which lets `option-area.model` use them as keys of
 * `apiScopes`. A new option needs an entry there as well.
 */
export const ApiEditOptions = ['editApiAndKeys', 'editWebhooks'] as const;
/**
 * "view" isn't an option of its own. `accountArea` adds it through `managingValues`, so checking
 * just "refill" saves `['view', 'refill']`.
 */
export const AccountEditOptions = ['refill', 'editSubscription'] as const;
export const ReportsExtraOptions = ['export'] as const;
/**
 * Adding an operation here also raises the bar for "full": roles that have the present three would
 * drop to "partial".
 */
export const UserEditOperations = ['edit', 'invite', 'delete'] as const;

/** The tooltip for options that the signed-in user may not grant. */
export const OPTION_NOT_ALLOWED = 'You do not have permissions to change this setting';

/**
 * Returns one paragraph for the introduction and one for each option: `('A', ['All', 'B'])`
 * becomes `<p>A</p><p><b>All</b> — B</p>`. Without options just the introduction remains. The
 * texts become part of the HTML as they stand, so markup characters in them act as markup.
 */
const describeAccess = (
  introduction: string,
  ...options: (readonly [name: string, text: string])[]
) =>
  [introduction, ...options.map(([name, text]) => `<b>${name}</b> — ${text}`)]
    .map((paragraph) => `<p>${paragraph}</p>`)
    .join('');

/**
 * Each omitted name falls back to the one before it. For "CRMs" and "CRM integrations", the
 * introduction uses the first and both options use the second. A third name is needed only if the
 * read-only text differs, as for "Statuses".
 */
const describeBasicAccess = (area: string, edited = area, listed = edited) =>
  describeAccess(
    `Choose which access the user assigned to this role will have to ${area}:`,
    ['View & Manage', `Create, edit, and delete existing ${edited}.`],
    ['Only view', `Access to the list of ${listed} in read-only mode.`],
  );

/** Joins the texts with non-breaking spaces, so that the line doesn't wrap between them. */
const joinWithoutWrap = (...pieces: string[]) => pieces.join('\u00a0');

/** Tooltips that explain the areas of a role, as HTML. */
export const RoleTooltipConstants = {
  CALL_FLOW: describeBasicAccess('Call flow'),
  CAMPAIGNS: describeBasicAccess('Campaigns'),
  LISTS: describeBasicAccess('Record lists'),
  NUMBERS: describeBasicAccess('Business numbers'),
  WORKGROUP: describeBasicAccess('workgroups'),
  ROLES: describeBasicAccess('roles'),
  API: describeBasicAccess('API', 'API & User keys and Webhooks'),
  CRM: describeBasicAccess('CRMs', 'CRM integrations'),
  CONTACTS: describeBasicAccess('Contacts'),
  STATUSES: describeBasicAccess('Status editor', 'Status', 'Statuses'),
  SCOPE: describeAccess(
    'Choose which call logs, call recordings, and analytics the user assigned to this role can access:',
    ['All', 'The user will see all information related to the account.'],
    [
      'Specific business number',
      'The user will see information related to the selected business numbers.',
    ],
    ['Workgroup', 'The user will see information related to the assigned workgroup.'],
    ['Personal', 'The user will only see information related to themselves.'],
  ),
  COMM_HISTORY: describeAccess(
    joinWithoutWrap('Choose what appears in', 'the communication history of', 'Agent workspace.'),
    [
      'All interactions',
      joinWithoutWrap(
        'Every call and voicemail. If',
        'a',
        'user doesn’t have access to the content based on',
        'their Scope setting, the interaction still appears but without accessible details.',
      ),
    ],
    [
      'Scope interactions only',
      joinWithoutWrap(
        'Only calls and voicemails the user has permission to view, based on',
        'their Scope setting. No',
        'other interactions are shown.',
      ),
    ],
  ),
  SUPERVISOR: describeAccess(
    'Choose whether the user assigned to this role will have access to the Supervisor Workspace',
  ),
  REPORTS:
    describeAccess(
      'Choose which report types the user assigned to this role will have access to:',
    ) +
    '<p><b>All</b> — All existing reports in the account.<br>' +
    '<b>Basic</b> — Call log, Message log, Campaigns and Dispositions</p>',
  MEMBERS: describeAccess(
    'Choose which access the user assigned to this role will have to manage other users:',
    [
      'View & Manage',
      "Invite, edit, and delete existing users. The 'Allow' managing administrative operations option permits managing Administrators as well",
    ],
    ['Only view', 'Access to the list of users in read-only mode.'],
  ),
  ACCOUNT: describeAccess(
    'Choose which access the user assigned to this role will have to the Account section:',
    ['View & Manage', 'Edit Subscription & Add-ons and Refill minutes.'],
    ['Only view', 'Access information associated with Subscription in read-only mode.'],
  ),
  PROFILE: describeAccess(
    'Choose which access the user assigned to this role will have to manage their own profile and settings:',
    [
      'View & Manage',
      'Edit personal information such as name and preferences for receiving incoming calls.',
    ],
    ['View only', 'View profile information without the ability to make changes.'],
  ),
} as const;
