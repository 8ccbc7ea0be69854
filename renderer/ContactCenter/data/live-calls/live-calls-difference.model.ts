import { jsonEqual } from '@core/utils/object-utils.model';
import type { InteractionDataEvent } from '@core/realtime/interaction-event.model';

export type LiveCalls = {
  ids: readonly string[];
  entities: Readonly<Record<string, InteractionDataEvent>>;
};
/** The guids of the calls that differ. */
export type LiveCallsDifference = { added: string[]; removed: string[]; changed: string[] };

/** Returns null if no call was added, removed or changed. Ignores the order of the calls. */
export function compareLiveCalls(before: LiveCalls, after: LiveCalls): LiveCallsDifference | null {
  const added = after.ids.filter((id) => !before.entities[id]);
  const removed = before.ids.filter((id) => !after.entities[id]);
  const changed = before.ids.filter(
    (id) => after.entities[id] && !jsonEqual(before.entities[id], after.entities[id]),
  );
  return added.length || removed.length || changed.length ? { added, removed, changed } : null;
}
