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
])('makes of the name "%s" the initials "%s"', (name, initials) => {
  expect(getInitials(name)).toBe(initials);
});

it('reads a name aloud without its marks', () => {
  expect(cleanName('north-west office')).toBe('northwest office');
});
