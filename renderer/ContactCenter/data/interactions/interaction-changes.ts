import { hasNoName } from './interaction-rules.model';
import type { Interaction } from './interaction.model';
import { isLastRequestField, pickLastRequest } from './last-request.model';

type FieldTimes = Partial<Record<keyof Interaction, number>>;
export type EarlyChange = { client: Interaction; time: number };

/**
 * Remembers when each field changed, so that a late answer doesn't overwrite newer values. All
 * times come from `performance.now()`.
 */
export class InteractionChanges {
  private readonly changedAt = new Map<string, FieldTimes>();
  private readonly removedAt = new Map<string, number>();
  /** Changes to clients who aren't in the store yet, by client id. */
  private readonly earlyChanges = new Map<string, EarlyChange>();

  /**
   * Restores the previous value of each field that changed after `time`, the time of the new
   * information. The last request is kept or replaced as a whole. Modifies `interaction` in place,
   * because copying every entry of a long list is slow.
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

  /** Applies remembered changes to an interaction that is about to be added, if they are newer. */
  prepareNew(interaction: Interaction, time: number): Interaction {
    const early = this.takeEarly(interaction.id);
    this.removedAt.delete(interaction.id);
    // Call events don't contain the contact's name, so a remembered change applies even if it is
    // older.
    const isContactKnown = 'first_name' in interaction;
    const isEarlyNewer = early && (early.time > time || !isContactKnown);
    const prepared = isEarlyNewer ? this.applyEarly(interaction, early) : interaction;
    return prepared.informationTime === undefined
      ? { ...prepared, informationTime: time }
      : prepared;
  }

  /**
   * Like `prepareNew`, for a cached client. Returns the same object if possible, because copying
   * all clients takes too long.
   */
  prepareCached(client: Interaction): Interaction {
    const early = this.takeEarly(client.id);
    return early ? this.applyEarly(client, early) : client;
  }

  /**
   * Remembers a change to a client who isn't in the store yet, because an answer in flight may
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
    // The last request is left out, because events about calls and messages update it.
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
