import { arraysEqual } from '@core/utils/array-utils.model';
import type { IsoText } from '@core/utils/iso-text.model';
import type { CommunicationItem } from '@data/communications/communication-item.model';
import { DateTime } from 'luxon';

export type CommunicationDay = {
  /** When the day ends, in ms since 1970. */
  end: number;
  time: IsoText;
  items: CommunicationItem[];
};

/** Groups the items by their day in the user's time zone. The oldest item must come first. */
export function groupByDay(items: readonly CommunicationItem[]): CommunicationDay[] {
  const days: CommunicationDay[] = [];
  for (const item of items) {
    const day = days.at(-1);
    if (day && Date.parse(item.time) <= day.end) {
      day.items.push(item);
      continue;
    }
    // Calculated only for the first item of each day, because the calculation is slow.
    const end = DateTime.fromISO(item.time).endOf('day').toMillis();
    days.push({ end, time: item.time, items: [item] });
  }
  return days;
}

const PART_SIZE = 50;

/** Up to 50 items of the same day. The browser skips the layout of parts that aren't visible. */
export type CommunicationPart = {
  /** The guid of the part's first item. If that item is removed, the part keeps its id. */
  id: string;
  /** The time of the first item if this is the first part of its day, otherwise null. */
  dayStart: IsoText | null;
  items: CommunicationItem[];
};

/**
 * Divides the items of each day into parts. Pass the previous result as `previousParts`, so that
 * unchanged parts stay the same objects and aren't rendered again.
 */
export function groupIntoParts(
  items: readonly CommunicationItem[],
  previousParts: readonly CommunicationPart[] = [],
): CommunicationPart[] {
  const previousPartIds = new Map(
    previousParts.flatMap(({ id, items }) => items.map(({ requestGuid }) => [requestGuid, id])),
  );
  const parts: CommunicationPart[] = [];
  const usedPartIds = new Set<string>();
  for (const day of groupByDay(items)) {
    let currentPart: CommunicationPart | undefined;
    for (const item of day.items) {
      const previousPartId = previousPartIds.get(item.requestGuid);
      const partId = findPartId(item, previousPartId, currentPart, usedPartIds);
      const isNewPart = partId !== currentPart?.id;
      if (isNewPart) {
        const isFirstOfDay = currentPart === undefined;
        currentPart = { id: partId, dayStart: isFirstOfDay ? day.time : null, items: [] };
        usedPartIds.add(partId);
        parts.push(currentPart);
      }
      currentPart?.items.push(item);
    }
  }
  return reuseUnchangedParts(parts, previousParts);
}

/**
 * Returns the id of the part that the item belongs to. An item stays in its previous part. A new
 * item joins the current part, or starts a new part if the current part is full.
 */
function findPartId(
  item: CommunicationItem,
  previousPartId: string | undefined,
  currentPart: CommunicationPart | undefined,
  usedPartIds: ReadonlySet<string>,
): string {
  const staysInCurrentPart = currentPart !== undefined && currentPart.id === previousPartId;
  if (staysInCurrentPart) return currentPart.id;
  const canRestorePreviousPart = previousPartId !== undefined && !usedPartIds.has(previousPartId);
  if (canRestorePreviousPart) return previousPartId;
  const hasSpaceInCurrentPart = currentPart !== undefined && currentPart.items.length < PART_SIZE;
  return hasSpaceInCurrentPart ? currentPart.id : item.requestGuid;
}

function reuseUnchangedParts(
  parts: readonly CommunicationPart[],
  previousParts: readonly CommunicationPart[],
): CommunicationPart[] {
  const previousPartsById = new Map(previousParts.map((part) => [part.id, part]));
  return parts.map((part) => {
    const previousPart = previousPartsById.get(part.id);
    const isUnchanged =
      previousPart?.dayStart === part.dayStart &&
      arraysEqual(previousPart.items, part.items, { comparator: Object.is });
    return isUnchanged ? previousPart : part;
  });
}
