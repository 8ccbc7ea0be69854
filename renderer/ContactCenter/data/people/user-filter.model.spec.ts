import { toOptionIds, toSelection } from './user-filter.model';

it('tells employees from the calls that had none', () => {
  const selection = { guids: ['ann', 'omar'], gvm: true, noEmployee: true } as const;
  const ids = toOptionIds({ ...selection, guids: [...selection.guids] }, ['noEmployee', 'gvm']);
  expect(ids).toEqual(['no-employee', 'gvm', 'ann', 'omar']);
  expect(toSelection(ids, ['noEmployee', 'gvm'])).toEqual(selection);
  expect(toOptionIds({ guids: ['ann'], noEmployee: true }, ['gvm'])).toEqual(['ann']);
});
