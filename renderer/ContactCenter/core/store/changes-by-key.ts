import { EMPTY, Observable, Subject } from 'rxjs';

/** Notifies the subscribers of single keys. */
export class ChangesByKey<Key> {
  private readonly followed = new Map<Key, Subject<void>>();
  private readonly touched = new Set<Key>();
  private isClosed = false;

  follow(key: Key): Observable<void> {
    if (this.isClosed) return EMPTY;
    return new Observable((subscriber) => {
      const changes = this.followed.get(key) ?? new Subject<void>();
      this.followed.set(key, changes);
      changes.subscribe(subscriber);
      subscriber.add(() => {
        if (!changes.observed) this.followed.delete(key);
      });
    });
  }

  touch(key: Key): void {
    if (this.followed.has(key)) this.touched.add(key);
  }

  announce(): void {
    const keys = [...this.touched];
    this.touched.clear();
    for (const key of keys) this.followed.get(key)?.next();
  }

  close(): void {
    this.isClosed = true;
    for (const changes of [...this.followed.values()]) changes.complete();
  }
}
