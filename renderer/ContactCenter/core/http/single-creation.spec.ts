import { HttpErrorResponse } from '@angular/common/http';
import { SingleCreation } from './single-creation';

const lost = new HttpErrorResponse({ status: 504 });
const refused = new HttpErrorResponse({ status: 400 });

function setUp() {
  const stored = [{ id: 'old', name: 'Sold' }];
  const known = [...stored];
  const add = async (name: string) => {
    const id = `new ${stored.length}`;
    stored.push({ id, name });
    return id;
  };
  const read = vi.fn(async () => stored);
  const creation = new SingleCreation(() => known, read);
  return {
    stored,
    read,
    add,
    create: (name: string, send: () => Promise<string>) =>
      creation.create(name, send, ({ id }) => id),
  };
}

it('takes a record for created that is there although the answer was lost', async () => {
  const { stored, read, add, create } = setUp();
  expect(await create('Visit', () => add('Visit'))).toBe('new 1');
  expect(read).not.toHaveBeenCalled();
  const loseAnswer = async () => {
    await add('Sold');
    throw lost;
  };
  expect(await create('Sold', loseAnswer)).toBe('new 2');
  expect(stored).toHaveLength(3);
});

it('looks again before the second try, and sends nothing as long as it can not', async () => {
  const { stored, read, add, create } = setUp();
  const send = vi.fn(async () => {
    await add('Visit');
    throw lost;
  });
  read.mockRejectedValueOnce(lost).mockRejectedValueOnce(lost);
  await expect(create('Visit', send)).rejects.toBe(lost);
  await expect(create('Visit', send)).rejects.toBe(lost);
  expect(await create('Visit', send)).toBe('new 1');
  expect(send).toHaveBeenCalledTimes(1);
  expect(stored).toHaveLength(2);
});

it('fails at once after a refusal, and creates what is not there', async () => {
  const { read, add, create } = setUp();
  await expect(create('Visit', () => Promise.reject(refused))).rejects.toBe(refused);
  expect(read).not.toHaveBeenCalled();
  await expect(create('Visit', () => Promise.reject(lost))).rejects.toBe(lost);
  expect(await create('Visit', () => add('Visit'))).toBe('new 1');
});
