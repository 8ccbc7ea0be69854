import { signal } from '@angular/core';

/**
 * Runs tasks with the same key one after another. Tasks with different keys run at the same time.
 */
export class TaskQueues<Key> {
  /** The last task for each key. It settles when all earlier tasks for that key have finished. */
  private readonly lastTasks = new Map<Key, Promise<unknown>>();

  /** Resolves when the task has finished. A failed task doesn't stop the next one. */
  run(key: Key, task: () => Promise<void> | void): Promise<void> {
    const previousTask = this.lastTasks.get(key) ?? Promise.resolve();
    const result = previousTask.then(task);
    const forgetTask = () => {
      if (this.lastTasks.get(key) === settledTask) this.lastTasks.delete(key);
    };
    const settledTask: Promise<unknown> = result.then(forgetTask, forgetTask);
    this.lastTasks.set(key, settledTask);
    return result;
  }
}

/**
 * Runs at most one task per key at a time. If a task with the same key is already running, returns
 * the result of that task instead of starting another one.
 */
export class SharedTasks<Key, Result = void> {
  private readonly runningTasks = new Map<Key, Promise<Result>>();

  isRunning(key: Key): boolean {
    return this.runningTasks.has(key);
  }

  run(key: Key, task: () => Promise<Result>): Promise<Result> {
    const runningTask = this.runningTasks.get(key);
    if (runningTask) return runningTask;
    const newTask = task().finally(() => this.runningTasks.delete(key));
    this.runningTasks.set(key, newTask);
    return newTask;
  }
}

/** Runs one task at a time, so that a double click doesn't save, send or create something twice. */
export class SingleRun {
  private readonly _isRunning = signal(false);
  readonly isRunning = this._isRunning.asReadonly();

  /** Ignores the task if another one is still running. Throws if the task fails. */
  async run(task: () => Promise<unknown>): Promise<void> {
    if (this._isRunning()) return;
    this._isRunning.set(true);
    try {
      await task();
    } finally {
      this._isRunning.set(false);
    }
  }
}
