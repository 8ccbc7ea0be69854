/*
 * Checks which parts of an unsaved client name are offered again, depending on what was typed,
 * what a colleague has saved since, and whether the service refused the name.
 */
import { TestBed } from '@angular/core/testing';
import { UnsavedTexts } from './unsaved-texts';

const ann = { firstName: 'Ann', lastName: 'Bell' };

// After the title, each row holds the typed name, the name saved since then and the expected
// result. The name before the edit is `ann` in every row.
it.each([
  ['only the part that was typed', { ...ann, lastName: 'Ray' }, ann, { lastName: 'Ray' }],
  [
    'a typed part, even if a colleague has changed the other one',
    { ...ann, lastName: 'Ray' },
    { ...ann, firstName: 'Anna' },
    { lastName: 'Ray' },
  ],
  [
    'no part that a colleague has changed since',
    { ...ann, lastName: 'Ray' },
    { ...ann, lastName: 'Hall' },
    null,
  ],
  [
    'a typed part together with an emptied one',
    { firstName: 'Annie', lastName: '' },
    ann,
    { firstName: 'Annie', lastName: '' },
  ],
  ['nothing if a part was only emptied', { ...ann, lastName: '' }, ann, null],
  ['nothing if the typed name equals the saved one', ann, ann, null],
])('of an unsaved name, returns %s', (_, typed, savedSince, expected) => {
  const unsavedTexts = TestBed.inject(UnsavedTexts);
  unsavedTexts.rememberName('1', typed, ann);
  expect(unsavedTexts.getName('1', savedSince)).toEqual(expected);
});

it('returns an emptied part of a name if the service refused it, but not after Escape', () => {
  const unsavedTexts = TestBed.inject(UnsavedTexts);
  const typedName = { ...ann, lastName: '' };
  unsavedTexts.rememberRefusedName('1', typedName, ann);
  expect(unsavedTexts.getName('1', ann)).toEqual({ lastName: '' });
  expect(unsavedTexts.getName('1', { ...ann, lastName: 'Hall' })).toBeNull();
  // Replaces the refused edit with an ordinary one, so the emptied last name alone no longer
  // counts as something to keep.
  unsavedTexts.rememberName('1', typedName, ann);
  expect(unsavedTexts.getName('1', ann)).toBeNull();
});
