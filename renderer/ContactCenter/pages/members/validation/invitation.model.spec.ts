/*
 * Checks the rules for login domains and user names, the login generated from a name, the search
 * for an existing login and the splitting of names. The validators get plain objects with a
 * `value`, so no Angular form is needed. The tables compare the final message texts, which covers
 * the validator and its message lookup together.
 */
import {
  generateEmail,
  getDomainErrorText,
  getUserNameErrorText,
  InvalidLocalPartError,
  loginDomainValidator,
  splitFullName,
  userEmailAsyncValidator,
  userNameValidator,
} from './invitation.model';

// The last row has 64 characters: 60 letters and ".com".
it.each([
  ['example.com', null],
  ['mail.example.com', null],
  ['a.mail.example.com', 'No more than 1 subdomain'],
  ['example', 'Too short (min 2 chars after ‘.’)'],
  ['example.c', 'Too short (min 2 chars after ‘.’)'],
  ['exa_mple.com', 'Invalid chars'],
  ['example..com', "No '..' allowed"],
  ['.example.com', "No '.' at start"],
  ['example.com.', "No '.' at end"],
  ['-example.com', "No '-' at start"],
  ['example.com-', "No '-' at end"],
  [`${'a'.repeat(60)}.com`, 'Too long (max 60 chars)'],
])('the domain %s: %s', (value, expected) =>
  expect(getDomainErrorText({ errors: loginDomainValidator({ value }) })).toBe(expected),
);

// The double space in the second row is accepted, and the last name has 65 characters.
it.each([
  ['Nora', 'Enter both First & Last name'],
  ['Nora  Lindt', null],
  ['Nora (Lindt)', 'Invalid chars'],
  [`Nora ${'t'.repeat(60)}`, 'Too long (max 60 chars)'],
])('the name %s: %s', (value, expected) =>
  expect(getUserNameErrorText({ value, errors: userNameValidator({ value }) })).toBe(expected),
);

it('creates a login from a name', () => {
  // Covers outer spaces, repeated spaces and a space next to a point, which must all shrink to
  // single points.
  expect(generateEmail('  Ana  Maria .Lindt ', 'example.com')).toBe('ana.maria.lindt@example.com');
  expect(() => generateEmail('Ana Nuñez', 'example.com')).toThrow(InvalidLocalPartError);
});

it('rejects a name whose login already exists', async () => {
  const isUserExists = async (email: string) => email === 'nora.lindt@example.com';
  const validate = userEmailAsyncValidator({ domain: () => 'example.com', isUserExists });
  // The extra spaces must not hide the duplicate, because both spellings give the same login.
  expect(await validate({ value: ' Nora  Lindt' })).toEqual({ userEmail: 'duplicate' });
  expect(await validate({ value: 'Nora Lind' })).toBeNull();
});

it('takes the last word of a name as the last name', () => {
  expect(splitFullName(' Ana Maria Lindt ')).toEqual({
    firstName: 'Ana Maria',
    lastName: 'Lindt',
  });
});
