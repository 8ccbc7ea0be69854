/** Each status has one of these meanings. The service identifies a meaning by its index. */
export const presences = [
  'available',
  'dnd',
  'onCall',
  'wrapUp',
  'outboundCallsOnly',
  'offline',
] as const;
export type Presence = (typeof presences)[number];
export type Selectable = 'automatic' | 'selectable' | 'notSelectable' | 'selectableOnlyOnCall';

export type Status = {
  id: string;
  name: string;
  description: string;
  presence: Presence;
  selectable: Selectable;
  isSystem: boolean;
  isDeleted: boolean;
  orderIndex: number;
};

export type ActiveStatus = {
  statusId: string;
  changedAt: Date;
  /** The meaning of the status that an offline user had before. Null for all other users. */
  innerPresence: Presence | null;
};

export type Statuses = {
  updatedAt: Date;
  catalog: Status[];
  /** The keys are user guids. */
  active: Map<string, ActiveStatus>;
  /** The status that users return to after their current call, by user guid. */
  beforeCalls: Map<string, string>;
  /** The status that offline users return to when their page connects again, by user guid. */
  beforeOffline: Map<string, string>;
};

/** Whether users can select the status themselves. */
export const isChoosable = ({ selectable, isDeleted }: Status): boolean =>
  !isDeleted && (selectable === 'selectable' || selectable === 'selectableOnlyOnCall');

const systemStatusId = (number: number): string =>
  `00000000-0000-0000-0000-${String(number).padStart(12, '0')}`;

const system = (
  number: number,
  name: string,
  presence: Presence,
  selectable: Selectable,
  description: string,
): Status => ({
  id: systemStatusId(number),
  name,
  description,
  presence,
  selectable,
  isSystem: true,
  isDeleted: false,
  orderIndex: number - 1,
});

export const systemStatuses: Status[] = [
  system(1, 'Available', 'available', 'selectable', 'Ready to take calls'),
  system(2, 'Do not disturb', 'dnd', 'selectable', 'No incoming calls'),
  system(3, 'On a call', 'onCall', 'selectableOnlyOnCall', 'Talking to a client or colleague'),
  system(4, 'Wrap Up', 'wrapUp', 'automatic', 'Finishing the notes of a campaign call'),
  system(5, 'Outbound calls only', 'outboundCallsOnly', 'automatic', 'Devices take no calls'),
  system(6, 'Offline', 'offline', 'automatic', 'The application is closed'),
];

export const statusIdOf = (presence: Presence): string =>
  systemStatuses.find((status) => status.presence === presence)?.id ?? systemStatusId(6);
