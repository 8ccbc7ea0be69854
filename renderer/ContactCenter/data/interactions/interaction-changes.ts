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
    const { id, toldAt } = interaction;
    const early = this.early.get(id);
    this.early.delete(id);
    this.removedAt.delete(id);
    // The event of a call knows nothing of the contact, however new it is.
    const isContactKnown = 'first_name' in interaction;
    if (early && (early.time > time || !isContactKnown)) {
      // The last request is left out: it has events of its own.
      const fields = Object.entries(early.client).filter(([field]) => !isLastRequestField(field));
      this.changedAt.set(id, Object.fromEntries(fields.map(([field]) => [field, early.time])));
      return { ...interaction, toldAt: toldAt ?? time, ...Object.fromEntries(fields) };
    }
    // Cached clients are as old as it gets, and too many to copy.
    const hasTime = toldAt !== undefined || time === 0;
    return hasTime ? interaction : { ...interaction, toldAt: time };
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

  wasRemovedAfter(id: string, time: number): boolean {
    return (this.removedAt.get(id) ?? 0) > time;
  }
}

function copyField<Field extends keyof Interaction>(
  target: Interaction,
  source: Interaction,
  field: Field,
): void {
  target[field] = source[field];
}
