import { hasNoName } from './interaction-rules.model';
import type { Interaction } from './interaction.model';
import { isLastRequestField, pickLastRequest } from './last-request.model';

type FieldTimes = Partial<Record<keyof Interaction, number>>;
export type PendingChange = { client: Interaction; time: number };

/**
 * Remembers when each field of an `Interaction` changed, so that a late response doesn't overwrite
 * newer values. All times come from `performance.now()`.
 */
export class InteractionChanges {
  private readonly fieldTimesById = new Map<string, FieldTimes>();
  private readonly removedAt = new Map<string, number>();
  /** Changes to clients who aren't in the store yet, by client id. */
  private readonly pendingChanges = new Map<string, PendingChange>();

  /**
   * Call this before `incoming` replaces `stored` in the store. `incomingTime` is the time when
   * `incoming` was requested. Fields that have changed since then keep their stored values.
   */
  restoreNewerFields(incoming: Interaction, stored: Interaction, incomingTime: number): void {
    const { id } = stored;
    const storedTimes = this.fieldTimesById.get(id);
    const updatedTimes: FieldTimes = {};
    let isLastRequestDifferent = false;
    for (const field of Object.keys(incoming) as (keyof Interaction)[]) {
      if (Object.is(incoming[field], stored[field])) continue;
      // Drafts come from the local storage, not from the backend, so they are never outdated.
      if (field === 'draft') continue;
      const isStoredValueNewer = (storedTimes?.[field] ?? 0) > incomingTime;
      if (isLastRequestField(field)) isLastRequestDifferent = true;
      else if (isStoredValueNewer) restoreField(incoming, stored, field);
      else updatedTimes[field] = incomingTime;
    }
    if (Object.keys(updatedTimes).length > 0) {
      this.fieldTimesById.set(id, { ...storedTimes, ...updatedTimes });
    }
    if (isLastRequestDifferent) restoreNewerRequest(incoming, stored, incomingTime);
  }

  /**
   * Call this before adding an interaction that was requested at `time`. If there is a newer
   * pending change to the interaction, applies this change.
   */
  prepareNewInteraction(interaction: Interaction, time: number): Interaction {
    this.removedAt.delete(interaction.id);
    const pendingChange = this.takePendingChange(interaction.id);
    const newInteraction =
      pendingChange && shouldApplyChange(pendingChange, interaction, time)
        ? this.applyPendingChange(interaction, pendingChange)
        : interaction;
    if (newInteraction.informationTime !== undefined) return newInteraction;
    return { ...newInteraction, informationTime: time };
  }

  /**
   * Like `prepareNewInteraction`, but for a client from the cache. Without a pending change,
   * returns the same object, because copying all clients is slow.
   */
  prepareCachedClient(client: Interaction): Interaction {
    const pendingChange = this.takePendingChange(client.id);
    return pendingChange ? this.applyPendingChange(client, pendingChange) : client;
  }

  /**
   * Remembers a change to a client who isn't in the store yet. The change is applied when the
   * client is added.
   */
  rememberPendingChange(client: Interaction, time: number): void {
    const rememberedTime = this.pendingChanges.get(client.id)?.time ?? 0;
    if (rememberedTime <= time) this.pendingChanges.set(client.id, { client, time });
  }

  /**
   * Call this when all clients are loaded. Returns and forgets the pending changes to clients with
   * a name. Changes to clients without a name stay pending.
   */
  takePendingChangesWithName(): PendingChange[] {
    const hasName = ({ client }: PendingChange) => !hasNoName(client);
    const changes = [...this.pendingChanges.values()].filter(hasName);
    for (const { client } of changes) this.pendingChanges.delete(client.id);
    return changes;
  }

  recordRemoval(id: string): void {
    this.fieldTimesById.delete(id);
    this.pendingChanges.delete(id);
    this.removedAt.set(id, performance.now());
  }

  wasRemoved(id: string): boolean {
    return this.removedAt.has(id);
  }

  wasRemovedAfter(id: string, time: number): boolean {
    return (this.removedAt.get(id) ?? 0) > time;
  }

  private takePendingChange(id: string): PendingChange | undefined {
    const pendingChange = this.pendingChanges.get(id);
    this.pendingChanges.delete(id);
    return pendingChange;
  }

  private applyPendingChange(
    interaction: Interaction,
    { client, time }: PendingChange,
  ): Interaction {
    // Skips the fields of the last call or message, because other events update these fields.
    const contactFields = Object.entries(client).filter(([field]) => !isLastRequestField(field));
    const fieldTimes = Object.fromEntries(contactFields.map(([field]) => [field, time]));
    this.fieldTimesById.set(interaction.id, fieldTimes);
    return { ...interaction, ...Object.fromEntries(contactFields) };
  }
}

function shouldApplyChange(
  pendingChange: PendingChange,
  interaction: Interaction,
  interactionTime: number,
): boolean {
  // An interaction that was created from a call event has no name yet. In this case, even an older
  // change is applied, because it may contain the name.
  const needsNameFromChange = !('first_name' in interaction);
  const isChangeNewer = pendingChange.time > interactionTime;
  return needsNameFromChange || isChangeNewer;
}

/**
 * If `stored` contains newer data about the last call or message, copies this data to `incoming`.
 */
function restoreNewerRequest(
  incoming: Interaction,
  stored: Interaction,
  incomingTime: number,
): void {
  const { informationTime } = incoming;
  // Many updates are modified copies of the stored interaction. Their `informationTime` was copied
  // too, so it doesn't show when the update was made.
  const wasTimeCopied = informationTime === stored.informationTime;
  const hasOwnTime = informationTime !== undefined && !wasTimeCopied;
  const requestTime = hasOwnTime ? informationTime : incomingTime;
  const isStoredRequestNewer = (stored.informationTime ?? 0) > requestTime;
  if (isStoredRequestNewer) Object.assign(incoming, pickLastRequest(stored));
  else incoming.informationTime = requestTime;
}

function restoreField<Field extends keyof Interaction>(
  incoming: Interaction,
  stored: Interaction,
  field: Field,
): void {
  incoming[field] = stored[field];
}
