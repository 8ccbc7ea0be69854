import type { ActiveStatusesEvent, CatalogEvent } from '@core/realtime/status-events.model';
import { formatGuid, guidFromNumber } from '@core/utils/guid-utils.model';
import { EMPTY, mergeMap, of, type OperatorFunction } from 'rxjs';
import {
  type ActiveStatus,
  InnerPresence,
  type MainStatus,
  StatusSelectable,
} from './main-status.model';

/** A status in the format of the REST API. */
export type RestStatus = Omit<MainStatus, 'isSystem' | 'isDeleted'> & { flags: string };
export type RestCatalog = { updated: string; statuses: RestStatus[] };

/** The backend sends an index into this list instead of the presence. */
const presences = [
  InnerPresence.Available,
  InnerPresence.Dnd,
  InnerPresence.OnCall,
  InnerPresence.WrapUp,
  InnerPresence.OutOnly,
  InnerPresence.Offline,
];
const selectables = [
  StatusSelectable.Undefined,
  StatusSelectable.Automatic,
  StatusSelectable.Selectable,
  StatusSelectable.NotSelectable,
  StatusSelectable.SelectableOnlyOnCall,
];
const deletedFlag = 1;
const systemFlag = 2;

export function mapApiInnerPresence(value: number): InnerPresence {
  const presence = presences[value];
  if (!presence) throw new Error(`mapApiInnerPresence: cannot map ${value} to InnerPresence`);
  return presence;
}

export function mapInnerPresenceToApi(
  presence: InnerPresence | null | undefined,
): number | undefined {
  const presenceIndex = presences.findIndex((knownPresence) => knownPresence === presence);
  return presenceIndex === -1 ? undefined : presenceIndex;
}

/**
 * System statuses have a number as their id. Custom statuses have a GUID, with or without dashes.
 */
const readStatusId = (id: string): string =>
  id.length < 3 ? guidFromNumber(Number(id)) : formatGuid(id);

/**
 * Creates every status with its keys in the same order, because saving the catalog compares the
 * statuses as JSON.
 */
const createStatus = (status: MainStatus): MainStatus => ({
  id: status.id,
  name: status.name,
  description: status.description,
  systemPresence: status.systemPresence,
  selectable: status.selectable,
  isSystem: status.isSystem,
  isDeleted: status.isDeleted,
  orderIndex: status.orderIndex,
});

export const decodeRestStatus = ({ flags, ...status }: RestStatus): MainStatus =>
  createStatus({ ...status, isSystem: flags === 'system', isDeleted: flags === 'deleted' });

export const decodeCatalogEvent = ({ upd, st }: CatalogEvent) => ({
  updated: upd,
  statuses: st.map(({ id, n, p, f, se, o }) =>
    createStatus({
      id: readStatusId(id),
      name: n,
      systemPresence: mapApiInnerPresence(p),
      selectable: selectables[se] ?? StatusSelectable.Undefined,
      isSystem: (f & systemFlag) > 0,
      isDeleted: (f & deletedFlag) > 0,
      orderIndex: o,
    }),
  ),
});

export const decodeActiveStatusesEvent = ({
  agents,
}: ActiveStatusesEvent): (ActiveStatus & { userGuid: string })[] =>
  agents.map(({ id, s, lc, p }) => ({
    userGuid: formatGuid(id),
    id: readStatusId(s),
    lastChange: lc,
    innerPresence: p == null ? undefined : mapApiInnerPresence(p),
  }));

/**
 * Decodes each event of a stream. An event with an invalid part is logged and ignored, so that
 * later events are still handled.
 */
export const decodeEach = <Event, Result>(
  tag: string,
  decode: (event: Event) => Result,
): OperatorFunction<Event, Result> =>
  mergeMap((event) => {
    try {
      return of(decode(event));
    } catch (error) {
      console.error(tag, error);
      return EMPTY;
    }
  });
