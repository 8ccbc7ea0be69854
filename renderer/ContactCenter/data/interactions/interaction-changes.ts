import { hasNoName } from './interaction-rules.model';
import type { Interaction } from './interaction.model';
import { isLastRequestField, pickLastRequest } from './last-request.model';

type FieldTimes = Partial<Record<keyof Interaction, number>>;
export type EarlyChange = { client: Interaction; time: number };

/**
 * Remembers when each field of an `Interaction` changed, so that a late response doesn't overwrite
 * newer values. All times come from `performance.now()`.
 */
export class InteractionChanges {
  private readonly changedAt = new Map<string, FieldTimes>();
  private readonly removedAt = new Map<string, number>();
  /** Changes to clients who aren't in the store yet, by client id. */
  private readonly earlyChanges = new Map<string, EarlyChange>();

  /**
   * Call this before `interaction` replaces `previous` in the store. Fields that have changed since
   * `time`, when the new values were requested, get their previous value back. Modifies
   * `interaction` instead of copying it, because copying every entry of a long list is slow.
   */
  restoreNewerFields(interaction: Interaction, previous: Interaction, time: number): void {
    const { id } = previous;
    const times = this.changedAt.get(id);
    const newTimes: FieldTimes = {};
    let hasRequestChanged = false;
    for (const field of Object.keys(interaction) as (keyof Interaction)[]) {
      if (Object.is(interaction[field], previous[field])) continue;
      if (field === 'draft') continue; // The storage always has the latest draft
      if (isLastRequestField(field)) hasRequestChanged = true;
      else if ((times?.[field] ?? 0) > time) copyField(interaction, previous, field);
      else newTimes[field] = time;
    }
    if (Object.keys(newTimes).length > 0) this.changedAt.set(id, { ...times, ...newTimes });
    if (!hasRequestChanged) return;
    const informationTime =
      interaction.informationTime === previous.informationTime
        ? time
        : (interaction.informationTime ?? time);
    const isOlder = (previous.informationTime ?? 0) > informationTime;
    Object.assign(interaction, isOlder ? pickLastRequest(previous) : { informationTime });
  }

  /**
   * Call this before adding an interaction to the store. If a newer change to the interaction was
   * remembered, applies this change.
   */
  prepareNew(interaction: Interaction, time: number): Interaction {
    const early = this.takeEarly(interaction.id);
    this.removedAt.delete(interaction.id);
    // An interaction created from a call event has no name, so it gets the name from the remembered
    // change, even if that change is older.
    const isContactKnown = 'first_name' in interaction;
    const isEarlyNewer = early && (early.time > time || !isContactKnown);
    const prepared = isEarlyNewer ? this.applyEarly(interaction, early) : interaction;
    return prepared.informationTime === undefined
      ? { ...prepared, informationTime: time }
      : prepared;
  }

  /**
   * Like `prepareNew`, but for a client from the cache. Returns the same object if there is no
   * remembered change, because copying all clients takes too long.
   */
  prepareCached(client: Interaction): Interaction {
    const early = this.takeEarly(client.id);
    return early ? this.applyEarly(client, early) : client;
  }

  /**
   * Remembers a change to a client who isn't in the store yet, because a response in flight may
   * still add the client with older values.
   */
  rememberEarly(client: Interaction, time: number): void {
    const rememberedTime = this.earlyChanges.get(client.id)?.time ?? 0;
    if (rememberedTime <= time) this.earlyChanges.set(client.id, { client, time });
  }

  /**
   * Returns and forgets the remembered changes of clients who have a name. Call this when all
   * clients are loaded.
   */
  takeEarlyNamed(): EarlyChange[] {
    const named = [...this.earlyChanges.values()].filter(({ client }) => !hasNoName(client));
    for (const { client } of named) this.earlyChanges.delete(client.id);
    return named;
  }

  remove(id: string): void {
    this.changedAt.delete(id);
    this.earlyChanges.delete(id);
    this.removedAt.set(id, performance.now());
  }

  wasRemoved(id: string): boolean {
    return this.removedAt.has(id);
  }

  wasRemovedAfter(id: string, time: number): boolean {
    return (this.removedAt.get(id) ?? 0) > time;
  }

  private takeEarly(id: string): EarlyChange | undefined {
    const early = this.earlyChanges.get(id);
    this.earlyChanges.delete(id);
    return early;
  }

  private applyEarly(interaction: Interaction, { client, time }: EarlyChange): Interaction {
    // Leaves out the last call or message, because separate events update it.
    const fields = Object.entries(client).filter(([field]) => !isLastRequestField(field));
    const times = Object.fromEntries(fields.map(([field]) => [field, time]));
    this.changedAt.set(interaction.id, times);
    return { ...interaction, ...Object.fromEntries(fields) };
  }
}

function copyField<Field extends keyof Interaction>(
  target: Interaction,
  source: Interaction,
  field: Field,
): void {
  target[field] = source[field];
}
