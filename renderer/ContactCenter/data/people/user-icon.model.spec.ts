/*
 * Checks that initials and cleaned names cope with hyphens, composed and decomposed accents,
 * surplus spaces, digits, Greek letters and null.
 */
import { cleanName, getInitials } from './user-icon.model';

it.each([
  ['north-west office', 'NO'],
  ['José Álvarez', 'JÁ'],
  ['A\u0301lvarez', 'ÁL'],
  ['  delta  ', 'DE'],
  ['q', 'Q'],
  ['north west wing', 'NW'],
  ['555 0100', ''],
  ['Ωμέγα', 'ΩΜ'],
  [null, ''],
])('the name "%s" has the initials "%s"', (name, initials) => {
  expect(getInitials(name)).toBe(initials);
});

it('removes punctuation from names for screen readers', () => {
  expect(cleanName('north-west office')).toBe('northwest office');
});
