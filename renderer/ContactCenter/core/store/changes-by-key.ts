import { EMPTY, Observable, Subject } from 'rxjs';

/**
 * Subscribers choose a key, such as the id of an entity. They are notified only when an entity with
 * that key changes.
 */
export class ChangesByKey<Key> {
  private readonly subjects = new Map<Key, Subject<void>>();
  private readonly changedKeys = new Set<Key>();
  private isClosed = false;

  changesOf(key: Key): Observable<void> {
    if (this.isClosed) return EMPTY;
    return new Observable((subscriber) => {
      const subject = this.subjects.get(key) ?? new Subject<void>();
      this.subjects.set(key, subject);
      subject.subscribe(subscriber);
      subscriber.add(() => {
        if (!subject.observed) this.subjects.delete(key);
      });
    });
  }

  markChanged(key: Key): void {
    if (this.subjects.has(key)) this.changedKeys.add(key);
  }

  notify(): void {
    const keys = [...this.changedKeys];
    this.changedKeys.clear();
    for (const key of keys) this.subjects.get(key)?.next();
  }

  close(): void {
    this.isClosed = true;
    for (const subject of [...this.subjects.values()]) subject.complete();
  }
}
