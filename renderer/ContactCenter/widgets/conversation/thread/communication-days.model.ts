import { arraysEqual } from '@core/utils/array-utils.model';
import type { IsoText } from '@core/utils/iso-text.model';
import type { CommunicationItem } from '@data/communications/communication-item.model';
import { DateTime } from 'luxon';

export type CommunicationDay = {
  /** In ms. */
  end: number;
  /** This is the time of the first item. */
  time: IsoText;
  items: CommunicationItem[];
};

/** Expects the oldest item first. Days go by the user's zone. */
export function groupByDay(items: readonly CommunicationItem[]): CommunicationDay[] {
  const days: CommunicationDay[] = [];
  for (const item of items) {
    const day = days.at(-1);
    if (day && Date.parse(item.time) <= day.end) {
      day.items.push(item);
      continue;
    }
    // Looking up the zone is slow, so it is done once a day.
    const end = DateTime.fromISO(item.time).endOf('day').toMillis();
    days.push({ end, time: item.time, items: [item] });
  }
  return days;
}

const PART_SIZE = 50;

/** Items that are laid out together. */
export type CommunicationPart = {
  /** The guid of the item that it began with. It stays when older ones join. */
  id: string;
  /** Of the first item, if a day begins with it. */
  dayStart: IsoText | null;
  items: CommunicationItem[];
};

/**
 * Divides the items of each day. They stay in their previous part, so that nothing on screen is
 * built anew when others come. A part in which nothing changes stays the same object.
 */
export function groupIntoParts(
  items: readonly CommunicationItem[],
  previous: readonly CommunicationPart[] = [],
): CommunicationPart[] {
  const previousIds = new Map(
    previous.flatMap(({ id, items }) => items.map(({ requestGuid }) => [requestGuid, id])),
  );
  const parts: CommunicationPart[] = [];
  const usedIds = new Set<string>();
  for (const day of groupByDay(items)) {
    let part: CommunicationPart | undefined;
    for (const item of day.items) {
      const previousId = previousIds.get(item.requestGuid);
      const isNew =
        previousId === undefined || (previousId !== part?.id && usedIds.has(previousId));
      const joins = isNew ? !!part && part.items.length < PART_SIZE : previousId === part?.id;
      if (!part || !joins) {
        const id = isNew ? item.requestGuid : previousId;
        part = { id, dayStart: part ? null : day.time, items: [] };
        usedIds.add(id);
        parts.push(part);
      }
      part.items.push(item);
    }
  }
  const previousParts = new Map(previous.map((part) => [part.id, part]));
  return parts.map((part) => {
    const before = previousParts.get(part.id);
    return before?.dayStart === part.dayStart &&
      arraysEqual(before.items, part.items, { comparator: Object.is })
      ? before
      : part;
  });
}
