import { InjectionToken, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { DateTime } from 'luxon';
import { map, timer } from 'rxjs';
import { MS_IN_MINUTE } from './time-units.model';

/** The day in the user's zone, "2026-03-01". Texts such as "Today" have to follow it. */
export const TODAY = new InjectionToken<Signal<string>>('today', {
  factory: () =>
    toSignal(timer(0, MS_IN_MINUTE).pipe(map(() => DateTime.now().toISODate())), {
      initialValue: DateTime.now().toISODate(),
    }),
});
