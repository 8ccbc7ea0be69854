export const HeaderNotificationType = {
  AppUpdate: 'appUpdate',
  AccessUpdated: 'accessUpdated',
  Microphone: 'microphone',
  Emergency: 'emergency',
  Manage: 'manage',
  Timezone: 'timezone',
} as const;
/** The service may also send types that this version of the application doesn't support. */
export type HeaderNotificationType =
  (typeof HeaderNotificationType)[keyof typeof HeaderNotificationType] | (string & {});

export type HeaderNotificationLevel = 'Info' | 'Warning' | 'Error';

/** A notice in the header, for example about a new version. There is at most one of each type. */
export type HeaderNotification = {
  type: HeaderNotificationType;
  level: HeaderNotificationLevel;
  priority: number;
};

const weights: Record<HeaderNotificationLevel, number> = { Error: 20, Warning: 10, Info: 0 };

const supportedTypes: Readonly<
  Record<string, { level: HeaderNotificationLevel; priority: number } | undefined>
> = {
  [HeaderNotificationType.AppUpdate]: { level: 'Info', priority: 130 },
  [HeaderNotificationType.AccessUpdated]: { level: 'Warning', priority: 110 },
  [HeaderNotificationType.Microphone]: { level: 'Error', priority: 80 },
  [HeaderNotificationType.Emergency]: { level: 'Error', priority: 70 },
  [HeaderNotificationType.Manage]: { level: 'Error', priority: 60 },
  [HeaderNotificationType.Timezone]: { level: 'Warning', priority: 0 },
};

export const createHeaderNotification = (type: HeaderNotificationType): HeaderNotification => ({
  type,
  level: 'Error',
  priority: 0,
  ...supportedTypes[type],
});

const hasBanner = ({ type }: HeaderNotification): boolean =>
  type in supportedTypes && type !== HeaderNotificationType.Microphone;
const urgencyOf = ({ level, priority }: HeaderNotification): number => weights[level] + priority;

/**
 * Returns the most urgent notice that has a banner. Ignores the time zone notice if the computer's
 * clock matches the user's time zone.
 */
export function findMostUrgentNotice(
  notices: readonly HeaderNotification[],
  isClockDifferent: boolean,
): HeaderNotification | undefined {
  const shownNotices = notices.filter((notice) => {
    if (notice.type === HeaderNotificationType.Timezone && !isClockDifferent) return false;
    return hasBanner(notice);
  });
  const [mostUrgentNotice] = shownNotices.toSorted(
    (left, right) => urgencyOf(right) - urgencyOf(left),
  );
  return mostUrgentNotice;
}
