/** The numbers are the same as in the date library Luxon. */
export enum Month {
  /**
   * The other members count up from here to December = 12, so a zero-based month from a JavaScript
   * Date needs 1 added first.
   */
  January = 1,
  February,
  March,
  April,
  May,
  June,
  July,
  August,
  September,
  October,
  November,
  December,
}

/**
 * The Record type makes a missing month a compile error. A plain month number works as the key: 3
 * gives March.
 */
export const monthNames: Record<Month, string> = {
  [Month.January]: 'January',
  [Month.February]: 'February',
  [Month.March]: 'March',
  [Month.April]: 'April',
  [Month.May]: 'May',
  [Month.June]: 'June',
  [Month.July]: 'July',
  [Month.August]: 'August',
  [Month.September]: 'September',
  [Month.October]: 'October',
  [Month.November]: 'November',
  [Month.December]: 'December',
};

export const monthShortNames: Record<Month, string> = {
  [Month.January]: 'Jan',
  [Month.February]: 'Feb',
  [Month.March]: 'Mar',
  [Month.April]: 'Apr',
  [Month.May]: 'May',
  [Month.June]: 'Jun',
  [Month.July]: 'Jul',
  [Month.August]: 'Aug',
  [Month.September]: 'Sep',
  [Month.October]: 'Oct',
  [Month.November]: 'Nov',
  [Month.December]: 'Dec',
};
