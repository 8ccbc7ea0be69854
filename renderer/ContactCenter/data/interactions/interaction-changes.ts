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
   * Call this before `interaction` replaces `previous` in the store. `newValuesTime` is the time
   * when the new values were requested. Fields that have changed since then get their previous
   * value back. Modifies `interaction` instead of copying it, because copying every entry of a long
   * list is slow.
   */
  restoreNewerFields(interaction: Interaction, previous: Interaction, newValuesTime: number): void {
    const { id } = previous;
    const fieldTimes = this.fieldTimesById.get(id);
    const newFieldTimes: FieldTimes = {};
    let hasLastRequestChanged = false;
    for (const field of Object.keys(interaction) as (keyof Interaction)[]) {
      if (Object.is(interaction[field], previous[field])) continue;
      if (field === 'draft') continue; // The storage always has the latest draft
      const previousValueTime = fieldTimes?.[field] ?? 0;
      if (isLastRequestField(field)) hasLastRequestChanged = true;
      else if (previousValueTime > newValuesTime) copyField(interaction, previous, field);
      else newFieldTimes[field] = newValuesTime;
    }
    if (Object.keys(newFieldTimes).length > 0) {
      this.fieldTimesById.set(id, { ...fieldTimes, ...newFieldTimes });
    }
    if (hasLastRequestChanged) restoreNewerRequest(interaction, previous, newValuesTime);
  }

  /**
   * Call this before adding an interaction to the store. If a newer change to the interaction was
   * remembered, applies this change.
   */
  prepareNewInteraction(interaction: Interaction, time: number): Interaction {
    let newInteraction = interaction;
    const pendingChange = this.takePendingChange(interaction.id);
    this.removedAt.delete(interaction.id);
    if (pendingChange) {
      const isChangeNewer = pendingChange.time > time;
      // An interaction created from a call event has no name, so it gets the name from the
      // remembered change, even if that change is older.
      const isNameMissing = !('first_name' in interaction);
      if (isChangeNewer || isNameMissing) {
        newInteraction = this.applyPendingChange(interaction, pendingChange);
      }
    }
    if (newInteraction.informationTime !== undefined) return newInteraction;
    return { ...newInteraction, informationTime: time };
  }

  /**
   * Like `prepareNewInteraction`, but for a client from the cache. Returns the same object if there is no
   * remembered change, because copying all clients takes too long.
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
   * Returns and forgets the remembered changes of clients who have a name. Call this when all
   * clients are loaded.
   */
  takePendingChangesWithName(): PendingChange[] {
    const changes = [...this.pendingChanges.values()].filter(({ client }) => !hasNoName(client));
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

/**
 * The fields of the last call or message belong together. If those of `previous` are newer, copies
 * all of them to `interaction`.
 */
function restoreNewerRequest(
  interaction: Interaction,
  previous: Interaction,
  newValuesTime: number,
): void {
  const wasTimeCopiedFromPrevious = interaction.informationTime === previous.informationTime;
  const informationTime = wasTimeCopiedFromPrevious
    ? newValuesTime
    : (interaction.informationTime ?? newValuesTime);
  const isPreviousNewer = (previous.informationTime ?? 0) > informationTime;
  if (isPreviousNewer) Object.assign(interaction, pickLastRequest(previous));
  else interaction.informationTime = informationTime;
}

function copyField<Field extends keyof Interaction>(
  target: Interaction,
  source: Interaction,
  field: Field,
): void {
  target[field] = source[field];
}
