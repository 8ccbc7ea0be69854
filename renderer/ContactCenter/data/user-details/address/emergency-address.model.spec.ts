/*
 * Tests the pure functions behind the address form: completeness, state search and the choice of
 * country. Each table row is one case, and the real list of US states serves as search data.
 */
import type { EmergencyAddress } from '../user-details.model';
import { checkAddressFields, emergencyCountryOf, matchesFilter } from './emergency-address.model';
import { usStateOptions } from './states.model';

const full: EmergencyAddress = {
  house_number: '12',
  street_name: 'Elm Street',
  address_line_2: '',
  city: 'Austin',
  state_code: 'TX',
  zip: '78701',
  country: 'US',
};
/**
 * Has no `country`, so spreading it over `full` keeps 'US'.
 */
const none = { house_number: '', street_name: '', city: '', state_code: '', zip: '' };

// The zip ' ' is trimmed to nothing. 'TX' is not a Canadian province, so it counts as missing.
it.each([
  ['complete without a second line', full, false, false],
  ['incomplete without a zip', { ...full, zip: ' ' }, false, true],
  ['incomplete with a state of the other country', { ...full, country: 'CA' }, false, true],
  ['empty with nothing but a country', { ...full, ...none }, true, true],
  ['empty if it is null', null, true, true],
])('an address is %s', (_, address, empty, notFull) => {
  expect(checkAddressFields(address)).toEqual({ empty, notFull });
});

// 'ny' matches a code, while 'york' starts neither a code nor a name.
it.each([
  ['new', ['New Hampshire', 'New Jersey', 'New Mexico', 'New York']],
  ['ny', ['New York']],
  ['york', []],
])('finds states by the start of their name or code: %s', (search, expected) => {
  const matchingStates = usStateOptions.filter((state) => matchesFilter(state, search));
  expect(matchingStates.map(({ label }) => label)).toEqual(expected);
});

// The flag wins over a stored US address.
it.each([
  [{ non_us_country: true, emergency_address: full }, 'other'],
  [{ non_us_country: false, emergency_address: { ...full, country: 'CA' } }, 'CA'],
  [{ non_us_country: false, emergency_address: null }, 'US'],
])('chooses the country of stored settings: %#', (settings, expected) => {
  expect(emergencyCountryOf(settings)).toBe(expected);
});
