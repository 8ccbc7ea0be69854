import { Pipe, type PipeTransform } from '@angular/core';
import { formatClock, formatDurationShort } from '../duration-format.model';

/** Formats a duration as a clock ("time") or in a short form with units ("period"). */
@Pipe({ name: 'duration' })
export class DurationPipe implements PipeTransform {
  transform(seconds: number | null | undefined, form: 'time' | 'period' = 'time', full = false) {
    return form === 'time'
      ? formatClock(seconds, { full })
      : formatDurationShort(seconds, { full });
  }
}
