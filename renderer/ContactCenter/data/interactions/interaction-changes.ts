import { hasNoName } from './interaction-rules.model';
import type { Interaction } from './interaction.model';
import { isLastRequestField, pickLastRequest } from './last-request.model';

type FieldTimes = Partial<Record<keyof Interaction, number>>;
export type EarlyChange = { client: Interaction; time: number };

/**
 * Remembers what has changed and when, so that an answer changes nothing that is newer than its
 * request. All times are those of `performance.now()`.
 */
export class InteractionChanges {
  private readonly changedAt = new Map<string, FieldTimes>();
  private readonly removedAt = new Map<string, number>();
  /** Changes of clients whom the store does not hold yet. */
  private readonly early = new Map<string, EarlyChange>();

  /**
   * Restores what has changed after `time`, which is that of the information. The last request counts
   * as one field, which carries its time with it. `interaction` must be a fresh object, as long lists
   * are too slow to copy.
   */
  settle(interaction: Interaction, before: Interaction, time: number): void {
    const { id } = before;
    const times = this.changedAt.get(id);
    const newTimes: FieldTimes = {};
    let hasOtherRequest = false;
    for (const field of Object.keys(interaction) as (keyof Interaction)[]) {
      if (Object.is(interaction[field], before[field])) continue;
      if (field === 'draft') continue; // is always read from the storage
      if (isLastRequestField(field)) hasOtherRequest = true;
      else if ((times?.[field] ?? 0) > time) copyField(interaction, before, field);
      else newTimes[field] = time;
    }
    if (Object.keys(newTimes).length > 0) this.changedAt.set(id, { ...times, ...newTimes });
    if (!hasOtherRequest) return;
    const toldAt = interaction.toldAt === before.toldAt ? time : (interaction.toldAt ?? time);
    const isOlder = (before.toldAt ?? 0) > toldAt;
    Object.assign(interaction, isOlder ? pickLastRequest(before) : { toldAt });
  }

  /** Returns an interaction that is about to be added, with the changes that are newer. */
  settleNew(interaction: Interaction, time: number): Interaction {
    const early = this.takeEarly(interaction.id);
    this.removedAt.delete(interaction.id);
    // The event of a call knows nothing of the contact, however new it is.
    const isContactKnown = 'first_name' in interaction;
    const isEarlyNewer = early && (early.time > time || !isContactKnown);
    const settled = isEarlyNewer ? this.applyEarly(interaction, early) : interaction;
    return settled.toldAt === undefined ? { ...settled, toldAt: time } : settled;
  }

  /** Like `settleNew`, for a client of the cache. Copying all of them would take too long. */
  settleCached(client: Interaction): Interaction {
    const early = this.takeEarly(client.id);
    return early ? this.applyEarly(client, early) : client;
  }

  /** Keeps the change of a client whom an older answer may still bring. */
  keepEarly(client: Interaction, time: number): void {
    if ((this.early.get(client.id)?.time ?? 0) <= time) this.early.set(client.id, { client, time });
  }

  /** Hands over the changes of clients who have a name, once no answer can bring them any more. */
  takeEarlyNamed(): EarlyChange[] {
    const named = [...this.early.values()].filter(({ client }) => !hasNoName(client));
    for (const { client } of named) this.early.delete(client.id);
    return named;
  }

  remove(id: string): void {
    this.changedAt.delete(id);
    this.early.delete(id);
    this.removedAt.set(id, performance.now());
  }

  wasRemoved(id: string): boolean {
    return this.removedAt.has(id);
  }

  wasRemovedAfter(id: string, time: number): boolean {
    return (this.removedAt.get(id) ?? 0) > time;
  }

  private takeEarly(id: string): EarlyChange | undefined {
    const early = this.early.get(id);
    this.early.delete(id);
    return early;
  }

  private applyEarly(interaction: Interaction, { client, time }: EarlyChange): Interaction {
    // The last request is left out: it has events of its own.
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
