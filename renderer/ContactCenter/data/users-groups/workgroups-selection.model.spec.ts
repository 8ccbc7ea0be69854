/*
 * Checks the conversion between selections and option ids in both views, and that an empty
 * selection selects no option.
 */
import { toOptionIds, toSelection } from './workgroups-selection.model';

const groups = ['sales', 'support'].map((guid, id) => ({ id, guid, name: guid, members: [] }));

it('the compact filter has one option for all workgroups of the user', () => {
  const selected = { guids: ['sales'], directCalls: true } as const;
  const selection = { ...selected, guids: [...selected.guids] };
  expect(toOptionIds(selection, { isFullView: true })).toEqual(['direct', 'sales']);
  const ids = toOptionIds(selection, { isFullView: false });
  expect(ids).toEqual(['direct', 'mine']);
  // 'mine' expands to the guids of both groups, so the added 'sales' is a duplicate and must
  // appear once.
  expect(toSelection([...ids, 'sales'], groups)).toEqual({
    directCalls: true,
    guids: ['sales', 'support'],
  });
  expect(toOptionIds({ guids: [] }, { isFullView: false })).toEqual([]);
});
