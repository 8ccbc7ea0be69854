const REMEMBERED_CHANGES = 500;

/** Remembers what has changed last, for those who don't follow each change. */
export class ChangeLog<Id> {
  private ids: Id[] = [];
  private forgotten = 0;

  /** How many changes there have been. */
  get count(): number {
    return this.forgotten + this.ids.length;
  }

  add(ids: readonly Id[]): void {
    for (const id of ids) this.ids.push(id);
    if (this.ids.length <= 2 * REMEMBERED_CHANGES) return;
    this.forgotten = this.count - REMEMBERED_CHANGES;
    this.ids = this.ids.slice(-REMEMBERED_CHANGES);
  }

  /** Returns the ids of all changes after the first `count` ones, or null if they are too many. */
  since(count: number): readonly Id[] | null {
    return count < this.forgotten ? null : this.ids.slice(count - this.forgotten);
  }
}
