import { inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ConfigStateQuery } from '../config/config-state.query';
import { MS_IN_MINUTE } from './time-units.model';
import { DateTime } from 'luxon';
import { distinctUntilChanged, interval, map, merge, startWith } from 'rxjs';

const readDay = (): string => {
  const now = DateTime.now();
  return `${now.toISODate()} ${now.zoneName}`;
};

/** Provides the current day, so that words such as "yesterday" are updated at midnight. */
@Service()
export class UserDayService {
  /** Changes at midnight in the user's time zone, and when the user changes the time zone. */
  readonly day = toSignal(
    merge(interval(MS_IN_MINUTE), inject(ConfigStateQuery).select()).pipe(
      startWith(null),
      map(readDay),
      distinctUntilChanged(),
    ),
    { requireSync: true },
  );
}
