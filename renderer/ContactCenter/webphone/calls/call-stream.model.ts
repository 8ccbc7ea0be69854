import {
  distinctUntilChanged,
  map,
  mergeMap,
  type MonoTypeOperatorFunction,
  type OperatorFunction,
  pairwise,
  startWith,
} from 'rxjs';
import { isConsultativeCall } from './call-rules.model';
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

/** Emits each call that joins the list. Those of the first list are not new. */
export const newCalls = (): OperatorFunction<Calls, WebphoneCall> => (calls$) =>
  calls$.pipe(
    pairwise(),
    mergeMap(([before, now]) => {
      const known = new Set(before.map(({ callid }) => callid));
      return now.filter(({ callid }) => !known.has(callid));
    }),
  );

/** Emits each consultation that is over, as an ended call. */
export const endedConsultations = (): OperatorFunction<Calls, WebphoneCall> => (calls$) =>
  calls$.pipe(
    pairwise(),
    mergeMap(([before, now]) => {
      // One that takes the place of its main call goes on, under another id.
      const going = new Set(now.map(({ ringDate }) => ringDate));
      return before
        .filter((call) => isConsultativeCall(call) && !going.has(call.ringDate))
        .map((call) => ({ ...call, idleDate: new Date() }));
    }),
  );
