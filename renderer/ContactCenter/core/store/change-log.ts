const MIN_REMEMBERED_CHANGES = 500;

/** Remembers which entities have changed recently, so that a list can skip all the others. */
export class ChangeLog<Id> {
  private ids: Id[] = [];
  private forgottenCount = 0;

  /** The total number of changes so far. */
  get count(): number {
    return this.forgottenCount + this.ids.length;
  }

  add(ids: readonly Id[]): void {
    for (const id of ids) this.ids.push(id);
    if (this.ids.length > 2 * MIN_REMEMBERED_CHANGES) this.forgetOldChanges();
  }

  /**
   * Pass an earlier value of `this.count`. Returns the ids of the entities that have changed since
   * then, or null if the log no longer contains all of these changes.
   */
  since(count: number): readonly Id[] | null {
    return count < this.forgottenCount ? null : this.ids.slice(count - this.forgottenCount);
  }

  private forgetOldChanges(): void {
    this.forgottenCount = this.count - MIN_REMEMBERED_CHANGES;
    this.ids = this.ids.slice(-MIN_REMEMBERED_CHANGES);
  }
}
