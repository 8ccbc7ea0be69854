import { Pipe, type PipeTransform } from '@angular/core';
import { formatClock, formatDurationShort } from '../duration-format.model';

/** As a clock ("time"), or as the short text for how long something has lasted ("period"). */
@Pipe({ name: 'duration' })
export class DurationPipe implements PipeTransform {
  transform(seconds: number | null | undefined, form: 'time' | 'period' = 'time', full = false) {
    return form === 'time'
      ? formatClock(seconds, { full })
      : formatDurationShort(seconds, { full });
  }
}
