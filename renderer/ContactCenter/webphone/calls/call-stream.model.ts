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

/** Whoever keeps records of calls looks at a call again when one of these changes. */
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

/** Of each list, the calls that are new or changed since the list before. */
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

/** Tells each time that another call is the first of the list; the one that is there already counts as known. */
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
