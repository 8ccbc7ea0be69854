import { Pipe, type PipeTransform } from '@angular/core';
import { formatUserDate, formatUserTime } from '@core/utils/date-format.model';
import { DateTime } from 'luxon';

type Moment = Date | DateTime | string | null | undefined;
type Options = [format?: string, zone?: string, keepLocalTime?: boolean];

const isMoment = (value: unknown): value is Moment =>
  value == null || typeof value === 'string' || value instanceof Date || DateTime.isDateTime(value);

/** Formats dates in the user's time zone. Returns other values unchanged. */
@Pipe({ name: 'userDate' })
export class UserDatePipe implements PipeTransform {
  transform(value: Moment, ...options: Options): string;
  transform<Value>(value: Value, ...options: Options): Value | string;
  transform(value: unknown, format?: string, zone?: string, keepLocalTime?: boolean) {
    return isMoment(value) ? formatUserDate(value, format, zone, keepLocalTime) : value;
  }
}

/** Returns the time of day in the user's time zone. */
@Pipe({ name: 'userTime' })
export class UserTimePipe implements PipeTransform {
  transform(value: Date | string | null | undefined): string {
    return formatUserTime(value);
  }
}
