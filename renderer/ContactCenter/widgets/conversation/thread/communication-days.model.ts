import { arraysEqual } from '@core/utils/array-utils.model';
import type { IsoText } from '@core/utils/iso-text.model';
import type { CommunicationItem } from '@data/communications/communication-item.model';
import { DateTime } from 'luxon';

export type CommunicationDay = {
  /** The last moment of the day, in ms. */
  end: number;
  time: IsoText;
  items: CommunicationItem[];
};

/** The oldest item must come first. The days are those in the user's time zone. */
export function groupByDay(items: readonly CommunicationItem[]): CommunicationDay[] {
  const days: CommunicationDay[] = [];
  for (const item of items) {
    const day = days.at(-1);
    if (day && Date.parse(item.time) <= day.end) {
      day.items.push(item);
      continue;
    }
    // Calculating the end of a day is slow, so it is done only once per day.
    const end = DateTime.fromISO(item.time).endOf('day').toMillis();
    days.push({ end, time: item.time, items: [item] });
  }
  return days;
}

const PART_SIZE = 50;

/** Up to 50 items of the same day. The browser skips the layout of parts that aren't visible. */
export type CommunicationPart = {
  /**
   * The guid of the item for which the part was created. The id stays the same when older items are
   * added to the part.
   */
  id: string;
  /** If the part is the first one of its day, the time of its first item. Otherwise null. */
  dayStart: IsoText | null;
  items: CommunicationItem[];
};

/**
 * Divides the items of each day into parts. Pass the last result as `previous`, so that unchanged
 * parts stay the same objects and aren't rendered again.
 */
export function groupIntoParts(
  items: readonly CommunicationItem[],
  previous: readonly CommunicationPart[] = [],
): CommunicationPart[] {
  const previousPartIds = new Map(
    previous.flatMap(({ id, items }) => items.map(({ requestGuid }) => [requestGuid, id])),
  );
  const parts: CommunicationPart[] = [];
  const usedIds = new Set<string>();
  for (const day of groupByDay(items)) {
    let part: CommunicationPart | undefined;
    for (const item of day.items) {
      const previousPartId = previousPartIds.get(item.requestGuid);
      // An item counts as new if it can't return to its previous part, because another part has
      // started since.
      const isNew =
        previousPartId === undefined ||
        (previousPartId !== part?.id && usedIds.has(previousPartId));
      const belongsToPart = isNew
        ? !!part && part.items.length < PART_SIZE
        : previousPartId === part?.id;
      if (!part || !belongsToPart) {
        const id = isNew ? item.requestGuid : previousPartId;
        part = { id, dayStart: part ? null : day.time, items: [] };
        usedIds.add(id);
        parts.push(part);
      }
      part.items.push(item);
    }
  }
  const previousParts = new Map(previous.map((part) => [part.id, part]));
  return parts.map((part) => {
    const previousPart = previousParts.get(part.id);
    return previousPart?.dayStart === part.dayStart &&
      arraysEqual(previousPart.items, part.items, { comparator: Object.is })
      ? previousPart
      : part;
  });
}
