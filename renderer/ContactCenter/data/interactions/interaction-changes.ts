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
   * Call this before `incoming` replaces `stored` in the store. `incomingTime` is the time when the
   * incoming values were requested. Stored fields that have changed since then are newer, so they
   * are copied to `incoming`. Modifies `incoming`, because copying every entry of a long list is
   * slow.
   */
  restoreNewerFields(incoming: Interaction, stored: Interaction, incomingTime: number): void {
    const { id } = stored;
    const storedTimes = this.fieldTimesById.get(id);
    const updatedTimes: FieldTimes = {};
    let isLastRequestDifferent = false;
    for (const field of Object.keys(incoming) as (keyof Interaction)[]) {
      if (Object.is(incoming[field], stored[field])) continue;
      if (field === 'draft') continue; // The storage always has the latest draft
      const isStoredValueNewer = (storedTimes?.[field] ?? 0) > incomingTime;
      if (isLastRequestField(field)) isLastRequestDifferent = true;
      else if (isStoredValueNewer) copyField(incoming, stored, field);
      else updatedTimes[field] = incomingTime;
    }
    if (Object.keys(updatedTimes).length > 0) {
      this.fieldTimesById.set(id, { ...storedTimes, ...updatedTimes });
    }
    if (isLastRequestDifferent) restoreNewerRequest(incoming, stored, incomingTime);
  }

  /**
   * Call this before adding an interaction to the store. `time` is the time when the interaction
   * was requested. If a newer change is pending for the interaction, applies the change.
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
   * Like `prepareNewInteraction`, but for a client from the cache. Returns the same object if no
   * change is pending, because copying all clients takes too long.
   */
  prepareCachedClient(client: Interaction): Interaction {
    const pendingChange = this.takePendingChange(client.id);
    return pendingChange ? this.applyPendingChange(client, pendingChange) : client;
  }

  /**
   * Remembers a change to a client who isn't in the store yet, because a response in flight may
   * still add the client with older values.
   */
  rememberPendingChange(client: Interaction, time: number): void {
    const rememberedTime = this.pendingChanges.get(client.id)?.time ?? 0;
    if (rememberedTime <= time) this.pendingChanges.set(client.id, { client, time });
  }

  /**
   * Removes and returns the pending changes to clients who have a name. Call this when all clients
   * are loaded.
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
    // Leaves out the last call or message, because separate events update it.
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
  // An interaction created from a call event has no name. Even an older change can provide it.
  const isNameMissing = !('first_name' in interaction);
  return isNameMissing || pendingChange.time > interactionTime;
}

/**
 * The fields of the last call or message belong together. If the stored ones are newer, copies all
 * of them to `incoming`.
 */
function restoreNewerRequest(
  incoming: Interaction,
  stored: Interaction,
  incomingTime: number,
): void {
  const { informationTime } = incoming;
  // Many updates are copies of the stored interaction with a few changes, so they contain its time.
  const hasOwnTime = informationTime !== undefined && informationTime !== stored.informationTime;
  const requestTime = hasOwnTime ? informationTime : incomingTime;
  const isStoredRequestNewer = (stored.informationTime ?? 0) > requestTime;
  if (isStoredRequestNewer) Object.assign(incoming, pickLastRequest(stored));
  else incoming.informationTime = requestTime;
}

function copyField<Field extends keyof Interaction>(
  target: Interaction,
  source: Interaction,
  field: Field,
): void {
  target[field] = source[field];
}
