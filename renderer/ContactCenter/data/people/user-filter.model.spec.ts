import { toOptionIds, toSelection } from './user-filter.model';

it('converts a selection of employees and special options to option ids and back', () => {
  const selection = { guids: ['ann', 'omar'], gvm: true, noEmployee: true } as const;
  const ids = toOptionIds({ ...selection, guids: [...selection.guids] }, ['noEmployee', 'gvm']);
  expect(ids).toEqual(['no-employee', 'gvm', 'ann', 'omar']);
  expect(toSelection(ids, ['noEmployee', 'gvm'])).toEqual(selection);
  expect(toOptionIds({ guids: ['ann'], noEmployee: true }, ['gvm'])).toEqual(['ann']);
});
