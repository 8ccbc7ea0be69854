import { Pipe, type PipeTransform } from '@angular/core';
import { formatDateTimeLong, formatQuarter } from '@core/utils/date-utils.model';
import type { DateTime } from 'luxon';
import { formatWeekDay, formatWeekPeriod } from './period-texts.model';

@Pipe({ name: 'quarter' })
export class QuarterPipe implements PipeTransform {
  transform(value: DateTime | string): string {
    return formatQuarter(value);
  }
}

/** Converts a day index to the name of the weekday. Sunday is 0. */
@Pipe({ name: 'weekDay' })
export class WeekDayPipe implements PipeTransform {
  transform(index: number): string {
    return formatWeekDay(index);
  }
}

@Pipe({ name: 'weekPeriod' })
export class WeekPeriodPipe implements PipeTransform {
  transform(text: string, locale?: string): string {
    return formatWeekPeriod(text, locale);
  }
}

/** Shows a date and time in the time zone of the ISO string, not in the user's time zone. */
@Pipe({ name: 'day' })
export class DayPipe implements PipeTransform {
  transform(text: string): string {
    const keepZone = true;
    return formatDateTimeLong(text, 'en-US', keepZone);
  }
}
