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

/** A change to one of these fields updates the call in the history and the list of interactions. */
const callChangeFields = [
  'direction',
  'startedParty',
  'connectedDate',
  'guid',
  'idleDate',
  'isHold',
] as const satisfies (keyof WebphoneCall)[];

const hasSameFields = (previousCall: WebphoneCall, call: WebphoneCall) =>
  callChangeFields.every((field) => previousCall[field] === call[field]);

/** Emits the calls that are new or have changed since the last emission. */
export const changedCalls = (): OperatorFunction<Calls, Calls> => (calls$) =>
  calls$.pipe(
    startWith<Calls>([]),
    pairwise(),
    map(([previousCalls, calls]) => {
      const previousById = new Map(previousCalls.map((call) => [call.callid, call]));
      return calls.filter((call) => {
        const previousCall = previousById.get(call.callid);
        const isNew = !previousCall;
        return isNew || !hasSameFields(previousCall, call);
      });
    }),
  );

export const callChanged = (): MonoTypeOperatorFunction<WebphoneCall> =>
  distinctUntilChanged(hasSameFields);

/** Emits each call that is added after the initial list. */
export const newCalls = (): OperatorFunction<Calls, WebphoneCall> => (calls$) =>
  calls$.pipe(
    pairwise(),
    mergeMap(([previousCalls, calls]) => {
      const previousCallids = new Set(previousCalls.map(({ callid }) => callid));
      return calls.filter(({ callid }) => !previousCallids.has(callid));
    }),
  );

/** Emits each consultation that has ended, with its `idleDate` set. */
export const endedConsultations = (): OperatorFunction<Calls, WebphoneCall> => (calls$) =>
  calls$.pipe(
    pairwise(),
    mergeMap(([previousCalls, calls]) => {
      // Compare the `ringDate`, because a consultation that replaces its main call gets a new id.
      const ringDates = new Set(calls.map(({ ringDate }) => ringDate));
      return previousCalls
        .filter((call) => isConsultativeCall(call) && !ringDates.has(call.ringDate))
        .map((call) => ({ ...call, idleDate: new Date() }));
    }),
  );
