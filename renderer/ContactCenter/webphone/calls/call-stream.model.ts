import {
  distinctUntilChanged,
  filter,
  map,
  type MonoTypeOperatorFunction,
  type OperatorFunction,
  pairwise,
  scan,
  startWith,
} from 'rxjs';
import type { WebphoneCall } from './webphone-call.model';

type Calls = readonly WebphoneCall[];

/** A change of one of these fields makes the records of a call out of date. */
const callChangeFields = [
  'direction',
  'startedParty',
  'connectedDate',
  'guid',
  'idleDate',
  'isHold',
] as const satisfies (keyof WebphoneCall)[];

const isUnchanged = (before: WebphoneCall, now: WebphoneCall) =>
  callChangeFields.every((field) => before[field] === now[field]);

/** Emits the calls that are new or have changed since the previous list. */
export const changedCalls = (): OperatorFunction<Calls, Calls> => (calls$) =>
  calls$.pipe(
    startWith<Calls>([]),
    pairwise(),
    map(([before, now]) => {
      const known = new Map(before.map((call) => [call.callid, call]));
      return now.filter((call) => {
        const earlier = known.get(call.callid);
        return !earlier || !isUnchanged(earlier, call);
      });
    }),
  );

export const callChanged = (): MonoTypeOperatorFunction<WebphoneCall> =>
  distinctUntilChanged(isUnchanged);

/** Emits whenever another call becomes the first of the list. The first list emits nothing. */
export const firstCallChanged = (): OperatorFunction<Calls, WebphoneCall> => (calls$) =>
  calls$.pipe(
    scan<Calls, { known: string | undefined; news: WebphoneCall | null } | null>(
      (last, [first]) => {
        if (!last) return { known: first?.callid, news: null };
        const isNews = first !== undefined && first.callid !== last.known;
        return isNews ? { known: first.callid, news: first } : { ...last, news: null };
      },
      null,
    ),
    map((last) => last?.news ?? null),
    filter((call) => call !== null),
  );
