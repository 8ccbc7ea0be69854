/** Runs the tasks of one key one after another. Those of other keys don't wait for them. */
export class TaskQueues<Key> {
  private readonly tails = new Map<Key, Promise<unknown>>();

  /** Answers when the task has ended. A task that fails doesn't hold up the next one. */
  run(key: Key, task: () => Promise<void> | void): Promise<void> {
    const result = (this.tails.get(key) ?? Promise.resolve()).then(task);
    const leave = () => this.tails.get(key) === tail && this.tails.delete(key);
    const tail: Promise<unknown> = result.then(leave, leave);
    this.tails.set(key, tail);
    return result;
  }
}

/** Whoever asks for a task whose key is running gets that one's outcome. */
export class SharedTasks<Key> {
  private readonly running = new Map<Key, Promise<void>>();

  run(key: Key, task: () => Promise<void>): Promise<void> {
    const shared = this.running.get(key) ?? task().finally(() => this.running.delete(key));
    this.running.set(key, shared);
    return shared;
  }
}
