import type { IsoText } from '@core/utils/iso-text.model';
import type { CommunicationItem } from '@data/communications/communication-item.model';
import { DateTime } from 'luxon';

export type CommunicationDay = {
  /** In ms. */
  end: number;
  /** Of the first item. */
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
