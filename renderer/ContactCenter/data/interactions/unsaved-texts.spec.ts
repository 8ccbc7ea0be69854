import { TestBed } from '@angular/core/testing';
import { UnsavedTexts } from './unsaved-texts';

const ann = { firstName: 'Ann', lastName: 'Bell' };

it.each([
  ['a new part alone', { ...ann, lastName: 'Ray' }, ann, { lastName: 'Ray' }],
  [
    'a new part beside the other one, which a colleague has changed since',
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
    'an emptied part beside a new one',
    { firstName: 'Annie', lastName: '' },
    ann,
    { firstName: 'Annie', lastName: '' },
  ],
  ['nothing that was only emptied', { ...ann, lastName: '' }, ann, null],
  ['nothing that was typed back', ann, ann, null],
])('offers of a begun name %s', (_, typed, savedSince, expected) => {
  const unsavedTexts = TestBed.inject(UnsavedTexts);
  unsavedTexts.keepName('1', typed, ann);
  expect(unsavedTexts.getName('1', savedSince)).toEqual(expected);
});
