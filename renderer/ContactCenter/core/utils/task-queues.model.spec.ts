/*
 * Checks, with promises that the tests settle by hand, that tasks sharing a key wait for each
 * other and that `SingleRun` drops overlapping calls but recovers after a failure.
 */
import { SingleRun, TaskQueues } from './task-queues.model';

it('runs the tasks of a key in order, even after a failure, without delaying other keys', async () => {
  const queues = new TaskQueues<string>();
  const ended: string[] = [];
  const slow = Promise.withResolvers<void>();
  const first = queues.run('a', () => slow.promise);
  const second = queues.run('a', () => void ended.push('a'));
  await queues.run('b', () => void ended.push('b'));
  // The first task of 'a' is still pending here, so its second task must not have run yet.
  expect(ended).toEqual(['b']);
  slow.reject(new Error('lost'));
  await expect(first).rejects.toThrow('lost');
  await second;
  expect(ended).toEqual(['b', 'a']);
});

it('ignores a second click while the task is running, and can run again after a failure', async () => {
  const saving = new SingleRun();
  const answer = Promise.withResolvers<void>();
  const save = vi.fn(() => answer.promise);
  const first = saving.run(save);
  // Resolves at once without calling `save`. If it waited for `answer`, the test would hang,
  // because the rejection comes later.
  await saving.run(save);
  expect(save).toHaveBeenCalledOnce();
  expect(saving.isRunning()).toBe(true);
  answer.reject(new Error('refused'));
  await expect(first).rejects.toThrow('refused');
  expect(saving.isRunning()).toBe(false);
  // `answer` stays rejected, so the second run fails too, which shows that the task was really
  // started again.
  await expect(saving.run(save)).rejects.toThrow('refused');
  expect(save).toHaveBeenCalledTimes(2);
});
