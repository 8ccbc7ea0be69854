/**
 * Defines the values for screens, tabs and failure reasons in analytics events, and the types of
 * the event names. Fixed names form one union, while names with a variable part are template
 * literal types that are filled in at run time. Two functions translate a supervision mode or a
 * user action into a name by looking it up in a constant table through `has`. An unknown key
 * doesn't throw: `superviseModeToEvent` returns undefined and `userActionToEvent` returns an empty
 * string, so callers have to handle these results.
 */
export const AnalyticsScreenName = {
  AWS: 'AWS',
  SWS: 'SWS',
  Account: 'Account',
  CallFlow: 'CallFlow',
  Team: 'Team',
  Reports: 'Reports',
  Numbers: 'Numbers',
  Api: 'Api',
  CRMIntegrations: 'CRM_Integrations',
  Profile: 'Profile',
  Settings: 'Settings',
  Campaigns: 'Campaigns',
  Onboarding: 'Onboarding',
  Roles: 'Roles',
  Members: 'Members',
} as const;

/** The values of the event property "Tab". */
export const AnalyticsTabName = {
  Recent: 'Recent',
  Clients: 'Clients',
  Team: 'Team',
  CampaignCalls: 'Campaign calls',
  Onboarding: 'Onboarding',
  Menu: 'Menu',
  SWS: 'SWS',
} as const;

/** Why the agent workplace couldn't show a call. Sent with the event "AWS_Error". */
export const LocateCallReason = {
  NotAmong100LatestRequests: 'NotAmong100LatestRequests',
  NotAmongLast7DaysRecents: 'NotAmongLast7DaysRecents',
} as const;

/**
 * The keys are matched exactly, so 'Spy' gives 'Listen_Mode' but 'spy' gives nothing. `as const`
 * keeps the values as literal types. Without it they would widen to `string`, and
 * `SupervisionEvent` would accept any text. A new entry extends `ComposedEventName` by itself, but
 * `AnalyticsEventName` lists the names without a suffix by hand, so the new name has to be added
 * there as well.
 */
const supervisionEvents = {
  Spy: 'Listen_Mode',
  Whisper: 'Coach_Mode',
  BargeIn: 'Barge_Mode',
  Intercept: 'Intercept_Mode',
} as const;

/**
 * An action without an entry here has no event, as 'change-password' shows: `userActionToEvent`
 * returns "" for it. A new entry extends `UserEvent`, and with it the composed names, without
 * further changes. The names without a suffix, such as 'Edit_User', are listed separately in
 * `AnalyticsEventName`.
 */
const userEvents = {
  edit: 'Edit_User',
  copy: 'Duplicate_User',
  supervise: 'Supervise_User',
  'reset-password': 'Reset_Password_User',
  delete: 'Delete_User',
} as const;

/**
 * The union of the table's values, so the type can't drift from the table. `ComposedEventName`
 * combines its four names with two suffixes, which gives eight names such as 'Coach_Mode_WP'.
 */
type SupervisionEvent = (typeof supervisionEvents)[keyof typeof supervisionEvents];
/**
 * Also derived from its table. In `ComposedEventName` the suffix may be any string, so the
 * compiler would even accept 'Edit_User_'. The check for an empty suffix in `userActionToEvent`
 * prevents that name at run time.
 */
type UserEvent = (typeof userEvents)[keyof typeof userEvents];

/** Event names with variable parts. An empty string means that a user action has no event. */
export type ComposedEventName =
  | `Page_View_${string}`
  | `Tab_View_${string}`
  | `${SupervisionEvent}_${'Call' | 'WP'}`
  | `${UserEvent}_${string}`
  | `${'Select' | 'Deselect'}_All_BN_${'Calls' | 'Messages'}`
  | '';

/**
 * Looks only at the object's own keys, because the callers pass arbitrary strings. With `in`,
 * 'toString' would be found on the prototype, and the lookup would return a function instead of an
 * event name. The type predicate lets the callers index the table without a cast.
 */
const has = <Names extends object>(names: Names, key: PropertyKey): key is keyof Names =>
  Object.hasOwn(names, key);

/**
 * Returns the name without the suffix 'Call' or 'WP'. For example, 'BargeIn' is a key of the table
 * and gives 'Barge_Mode', while 'toString' is only inherited and gives undefined.
 * `AnalyticsService.sendEvent` doesn't accept undefined as a name, so callers have to check the
 * result first.
 */
export const superviseModeToEvent = (mode: string): SupervisionEvent | undefined =>
  has(supervisionEvents, mode) ? supervisionEvents[mode] : undefined;

/**
 * Returns the event name for a user action, or "" if the action has no event. The suffix says where
 * the user took the action, such as "List" or "Card".
 */
export const userActionToEvent = (action: string, suffix: string): `${UserEvent}_${string}` | '' =>
  has(userEvents, action) && suffix ? `${userEvents[action]}_${suffix}` : '';

/** All event names except those in `ComposedEventName`. */
export type AnalyticsEventName =
  // Agent workplace, thread and recordings
  | 'AWS_Error'
  | 'Page_View_SWS_Campaign'
  | 'Tab_View_Recent'
  | 'Show_Internal'
  | 'Hide_Internal'
  | 'Tab_View_Clients'
  | 'Tab_View_Team'
  | 'Send_New_Message'
  | 'Play_Recording'
  | 'Stop_Recording'
  | 'Download_Recording'
  | 'Delete_Recording'
  | 'Show_VTT_Player'
  | 'Show_VTT_Thread'
  | 'Back_To_Request'
  // Notes
  | 'Create_Note'
  | 'Cancel_Note'
  | 'Clear_Note'
  | 'Save_Note'
  | 'Edit_Note_Button'
  | 'Edit_Note_Field'
  | 'Delete_Note'
  // Contacts
  | 'Add_New_Contact'
  | 'Add_New_Contact_Button'
  | 'Close_New_Contact_Window'
  | 'Open_Existing_Contact'
  | 'Open_Existing_Contact_Card'
  | 'Delete_Contact'
  | 'Apply_Delete'
  | 'Cancel_Delete'
  | 'Call_Contact_Button'
  | 'Call_Contact_Field'
  | 'Email_Contact'
  | 'Save_Email'
  | 'Save_Comment'
  | 'Change_BN'
  | 'Change_CN'
  // Messages and softphone settings
  | 'Add_Attachment'
  | 'Message_Rate_Exceeded'
  | 'Download'
  | 'Download_All'
  | 'Send_Message'
  | 'Show_Article_Mic'
  | 'Change_From_BN'
  | 'View_Settings'
  | 'Make_Test_Call'
  // Client import
  | 'Import_Contacts'
  | 'Upload_Contacts'
  | 'Upload_Contacts_Drop'
  | 'Download_Template'
  | 'Cancel_Import_Tab'
  | 'Cancel_Import_Process'
  | 'Cancel_Import_Limit'
  | 'Proceed_Import_Contacts'
  | 'Close_Import_Dialog'
  | 'Undo_Import_Notification'
  | 'Close_Successful_Import'
  | 'Download_Import_Result'
  | 'Close_Failed_Import'
  // Header notice
  | 'EmergencyAddress_GoToProfile'
  // Softphone
  | 'Expand_Webphone'
  | 'Collapse_Webphone'
  | 'WebphoneOutboundCallsOnly_Warning'
  // Reports
  | 'Refresh'
  | 'RowHeight'
  | 'Reports_Export_CSV'
  | 'Reports_Export_Download'
  | 'Reports_Export_Error'
  | 'Report_SortBy'
  | 'Columns_Apply'
  | 'Columns_Reset'
  | 'Breakdown'
  | 'Breakdown_Apply'
  | 'Breakdown_Reset'
  | 'Filters_Apply'
  | 'Filters_Reset'
  | 'RowsQuantity'
  | 'Reports_Action_OpenContact'
  | 'Reports_Action_OpenRequest'
  | 'Reports_Action_CopyLink'
  | 'Reports_Action_ViewNote'
  | 'Reports_Action_ViewMessage'
  | 'Reports_Action_ViewAttachments'
  | 'Reports_Action_ViewWorkgroup'
  | 'Reports_Action_CopyTraceID'
  | 'Reports_TimeoutWarning'
  | 'Reports_Team_Productivity'
  | 'Reports_Error'
  | 'Reports_Search'
  // Period picker
  | 'Period_Set'
  | 'Period_Toggle_FullDay'
  | 'Period_Apply'
  | 'Period_Cancel'
  // Supervision modes
  | 'Listen_Mode'
  | 'Coach_Mode'
  | 'Barge_Mode'
  | 'Intercept_Mode'
  // Search
  | 'Open_Search'
  | 'Clear_Search'
  | 'Close_Search'
  // Campaigns, local presence and dispositions
  | 'Create_Campaign'
  | 'Save_Campaign'
  | 'Edit_Campaign'
  | 'Delete_Campaign'
  | 'TurnOn_LocalPresence'
  | 'TurnOff_LocalPresence'
  | 'Open_numbers_section'
  | 'Refresh_BNlist'
  | 'Download_missed_area_codes'
  | 'Save_AgentDisposition_Name'
  | 'TurnOn_AgentDisposition'
  | 'TurnOff_AgentDisposition'
  | 'Set_SystemDisposition'
  // Record lists
  | 'Upload_RecordList'
  | 'Add_More_RecordList'
  | 'Replace_RecordList'
  | 'Download_Template_RecordList'
  | 'Cancel_Upload_RecordList'
  | 'Download_FailedRecords'
  | 'Close_FailedRecords'
  | 'Show_Warning_RecordList'
  | 'Delete_RecordList'
  | 'Export_RecordList'
  // Tenant do-not-call lists
  | 'Upload_TDNC'
  | 'Download_Template_TDNC'
  | 'Cancel_Upload_TDNC'
  | 'Show_Warning_TDNC'
  | 'Add_More_TDNC'
  | 'Replace_TDNC'
  | 'Delete_TDNC'
  | 'Export_TDNC'
  // Answering-machine detection
  | 'TurnOn_AMD'
  | 'TurnOff_AMD'
  // Onboarding
  | 'Onb_Chat'
  | 'Onb_Get_Started'
  | 'Onb_Time_Zone_Confirm'
  | 'Onb_Time_Zone_Later'
  | 'Onb_Time_Zone_Change'
  | 'Onb_Emergency_Confirm'
  | 'Onb_Emergency_Later'
  | 'Onb_Emergency_ProviderError'
  // Campaign readiness, statuses, navigation and devices
  | 'ReadyForCampaign'
  | 'Agent_Status'
  | 'Nav_ChangeStatus'
  | 'Nav_Menu'
  | 'Nav_GotoProfile'
  | 'Devices_IncCalls'
  | 'Devices_Webphone'
  | 'Devices_MobApp'
  | 'Devices_SIP'
  | 'Devices_ForwNumb'
  // Status board filters and links
  | 'StatusFilter_Status'
  | 'StatusFilter_Campaign'
  | 'StatusFilter_Workgroup'
  | 'StatusFilter_Employee'
  | 'StatusGoReports'
  | 'StatusGoManage'
  | 'Change_Status'
  // Roles
  | 'Create_Custom_Role_New'
  | 'Create_Custom_Role_Copy'
  | 'Create_Custom_Role_Save'
  | 'Edit_Custom_Role'
  | 'Delete_Custom_Role'
  | 'Change_Role'
  // Members
  | 'Members_Search'
  | 'Edit_User'
  | 'Duplicate_User'
  | 'Supervise_User'
  | 'Reset_Password_User'
  | 'Delete_User'
  | 'Apply_Roles_Filter'
  | 'Assign_BN_Bulk'
  | 'Unassign_BN_Bulk'
  | 'Change_Role_Bulk'
  | 'Delete_Users_Bulk';
