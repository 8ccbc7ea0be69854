/**
 * Fixed lengths of time in milliseconds and seconds.
 */
export const MS_IN_SECOND = 1000;
export const MS_IN_MINUTE = 60 * MS_IN_SECOND;
export const MS_IN_DAY = 24 * 60 * MS_IN_MINUTE;

export const SECONDS_IN_MINUTE = 60;
export const SECONDS_IN_HOUR = 60 * SECONDS_IN_MINUTE;
export const SECONDS_IN_DAY = 24 * SECONDS_IN_HOUR;
/**
 * Months and years are fixed approximations, so twelve months make 360 days, not a year.
 */
export const SECONDS_IN_MONTH = 30 * SECONDS_IN_DAY;
export const SECONDS_IN_YEAR = 365 * SECONDS_IN_DAY;
