/*
 * Checks that `ScopeStorage` compares the rights from the last start with the current ones, then
 * replaces them.
 */
import { TestBed } from '@angular/core/testing';
import { fake } from '@core/testing/fake';
import { ACCESS_CONTROL_CONFIG } from './access-control.config';
import { SCOPES_STORAGE_KEY, ScopeStorage } from './scope-storage.service';

it.each([
  ['had no rights', null, false],
  ['had the same rights', 'reports.view', false],
  ['had other rights', 'reports.full', true],
])('if the user %s at the last start, asks for a new login: %s', (_, stored, expected) => {
  // Local storage isn't reset along with `TestBed`, so an entry from an earlier test could remain.
  localStorage.removeItem(SCOPES_STORAGE_KEY);
  if (stored) localStorage.setItem(SCOPES_STORAGE_KEY, stored);
  const config = { scope: 'reports.view' };
  TestBed.configureTestingModule({ providers: [fake(ACCESS_CONTROL_CONFIG, config)] });
  const scopeStorage = TestBed.inject(ScopeStorage);
  expect(scopeStorage.shouldReauth$.value).toBe(expected);
  // The constructor has already saved the current rights, even over 'reports.full'.
  expect(scopeStorage.getScope()).toBe('reports.view');
});
