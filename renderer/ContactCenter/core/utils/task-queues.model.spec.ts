import { TaskQueues } from './task-queues.model';

it('keeps the order of each key, also after a failure, and lets other keys go on', async () => {
  const queues = new TaskQueues<string>();
  const ended: string[] = [];
  const slow = Promise.withResolvers<void>();
  const first = queues.run('a', () => slow.promise);
  const second = queues.run('a', () => void ended.push('a'));
  await queues.run('b', () => void ended.push('b'));
  expect(ended).toEqual(['b']);
  slow.reject(new Error('lost'));
  await expect(first).rejects.toThrow('lost');
  await second;
  expect(ended).toEqual(['b', 'a']);
});
