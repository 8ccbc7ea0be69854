import { filterUsers } from './user-rules.model';
import type { User } from './user.model';

const ann = {
  first_name: 'Ann',
  last_name: 'Lee',
  email: 'Ann.Lee@brevane.example',
  extension: '101',
  phones: ['+15550100000'],
} as User;
const bob = { first_name: 'Bob 10 1', last_name: '', email: '', phones: [] as string[] } as User;

it.each([
  ['', {}, [ann, bob]],
  ['ann l', {}, [ann]],
  ['10 1', {}, [ann, bob]],
  ['555010', {}, []],
  ['555 010', { byForwarding: true }, [ann]],
  ['lee@', { byEmail: true }, [ann]],
])('finds users by "%s" with %o', (text, options, expectedUsers) => {
  expect(filterUsers([ann, bob], text, options)).toEqual(expectedUsers);
});
