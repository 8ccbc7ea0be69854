/** What a status means for call routing. It also determines the colour and the icon. */
export const InnerPresence = {
  Available: 'available',
  Dnd: 'dnd',
  OnCall: 'onCall',
  WrapUp: 'wrapUp',
  OutOnly: 'outboundCallsOnly',
  Offline: 'offline',
} as const;
export type InnerPresence = (typeof InnerPresence)[keyof typeof InnerPresence];

export const InnerPresenceLabels: Record<InnerPresence, string> = {
  available: 'Available',
  dnd: 'Do not disturb',
  onCall: 'On a call',
  wrapUp: 'Wrap-up',
  outboundCallsOnly: 'Outbound calls only',
  offline: 'Offline',
};

const presenceDescriptions: Record<InnerPresence, string> = {
  available:
    'Indicates when a user is ready to take calls or engage in call-ready activities. Custom statuses may also have this property, enabling employees to specify various activities they are ready for, such as training, handling leads, or other work tasks.',
  dnd: 'Indicates when a user is unavailable and prevents incoming calls. Custom statuses may also have this property, allowing employees to define specific reasons for their unavailability, such as lunch, focused work, or personal breaks.',
  onCall:
    'Indicates active participation in calls. Custom statuses may also have this property, allowing employees to specify different on-call activities, such as handling leads, participating in team discussions, or conducting client meetings.',
  wrapUp:
    'Triggered after an outbound campaign call ends, indicating time spent on after-call work',
  outboundCallsOnly:
    'Indicates that incoming call devices are disabled, while outbound calls remain available',
  offline: 'Automatically set when the app is closed',
};

export const presenceDescription = (presence: InnerPresence | null | undefined): string =>
  presence ? presenceDescriptions[presence] : '';

/** Whether and when users can choose a status. */
export const StatusSelectable = {
  Automatic: 'automatic',
  Selectable: 'selectable',
  NotSelectable: 'notSelectable',
  SelectableOnlyOnCall: 'selectableOnlyOnCall',
  /** Used for values that this version of the application doesn't know about. */
  Undefined: 'undefined',
} as const;
export type StatusSelectable = (typeof StatusSelectable)[keyof typeof StatusSelectable];

/** A status in the tenant's catalog. */
export type MainStatus = {
  id: string;
  name: string;
  description?: string;
  systemPresence: InnerPresence;
  selectable: StatusSelectable;
  /** Whether this is one of the six statuses that every tenant has, one for each presence. */
  isSystem: boolean;
  /** Deleted statuses stay in the catalog, because old records may still refer to them. */
  isDeleted: boolean;
  orderIndex?: number;
};

/** A user's current status. */
export type ActiveStatus = {
  id: string;
  /** The start time of the status, in any format that `Date` can parse. */
  lastChange: string;
  /** The presence that an offline user has chosen. Missing for all other users. */
  innerPresence?: InnerPresence;
};

export const isSelectable = ({ selectable }: MainStatus): boolean => selectable === 'selectable';
export const isSelectableOnlyOnCall = ({ selectable }: MainStatus): boolean =>
  selectable === 'selectableOnlyOnCall';
export const isSelectableAny = (status: MainStatus): boolean =>
  isSelectable(status) || isSelectableOnlyOnCall(status);
export const isKnownSelectable = (status: MainStatus): boolean =>
  isSelectableAny(status) || status.selectable === 'notSelectable';
export const isDeletedStatus = ({ isDeleted }: MainStatus): boolean => isDeleted;
export const isSystemStatus = ({ isSystem }: MainStatus): boolean => isSystem;
export const isCustomStatus = ({ isSystem }: MainStatus): boolean => !isSystem;
/** Whether users who have this status can choose another one. */
export const allowsStatusChange = ({ systemPresence }: MainStatus): boolean =>
  systemPresence !== 'outboundCallsOnly' && systemPresence !== 'offline';

export const statusName = (status: MainStatus | null | undefined): string => status?.name ?? '';

const choosablePresences: readonly InnerPresence[] = ['available', 'dnd', 'outboundCallsOnly'];

/**
 * Returns the tooltip text for a status badge. `innerPresence` is the presence that an offline user
 * has chosen.
 */
export function statusTitle(
  status: MainStatus | null | undefined,
  innerPresence?: InnerPresence | null,
): string {
  const isOffline = status?.systemPresence === 'offline';
  if (!isOffline || !innerPresence) return statusName(status);
  const isChosenByUser = choosablePresences.includes(innerPresence);
  if (!isChosenByUser) return '';
  return `Currently offline, but status is set to ${InnerPresenceLabels[innerPresence]}`;
}
