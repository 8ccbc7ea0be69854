import { cleanName, getInitials } from './user-icon.model';

it.each([
  ['north-west office', 'NO'],
  ['Été bleu', 'TB'],
  ['  delta  ', 'DE'],
  ['q', 'Q'],
  ['north west wing', 'NW'],
  ['555 0100', ''],
  ['Ωμέγα', ''],
  [null, ''],
])('makes of the name "%s" the initials "%s"', (name, initials) => {
  expect(getInitials(name)).toBe(initials);
});

it('reads a name aloud without its marks', () => {
  expect(cleanName('north-west office')).toBe('northwest office');
});
