/*
 * Tests the root component with the application's real providers, and replaces only the HTTP
 * backend. One test changes the profile in the store and reads the time zone that Luxon then uses.
 * The other lets a request fail and counts the toasts.
 */
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { DateTime, Settings } from 'luxon';
import { AuthService } from '@core/auth/auth.service';
import type { ConfigDocument } from '@core/config/config-document.model';
import { ConfigStore } from '@core/config/config.store';
import { RolesService } from '@data/roles/roles.service';
import { AppComponent } from './app.component';
import { applicationProviders } from './app.providers';

beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue();
  vi.spyOn(console, 'warn').mockReturnValue();
  // The order matters: the testing backend must come last to replace the one of the application.
  const providers = [applicationProviders, provideHttpClientTesting()];
  TestBed.configureTestingModule({ providers });
});

const profile = { userGuid: 'ann', timezone_id: 'Asia/Kolkata' } as ConfigDocument['profile'];

it("uses the time zone of the user's profile, also after the user has changed it", () => {
  TestBed.createComponent(AppComponent);
  // The zone is read right after each update, so the component must apply it synchronously. The
  // empty and the unknown zone must both give the computer's zone.
  const zones = ['', 'Asia/Kolkata', 'Australia/Sydney', 'Mars/Base'].map((timezone_id) => {
    TestBed.inject(ConfigStore).update({ profile: { ...profile, timezone_id } });
    return DateTime.now().zoneName;
  });
  const { timeZone } = new Intl.DateTimeFormat().resolvedOptions();
  expect(zones).toEqual([timeZone, 'Asia/Kolkata', 'Australia/Sydney', timeZone]);
  expect(Settings.defaultLocale).toBe('en-US');
});

it('shows an error of the service only once', async () => {
  const token = { value: 'token', expDate: new Date(Date.now() + 60_000) };
  localStorage.setItem('access-token', JSON.stringify(token));
  const fixture = TestBed.createComponent(AppComponent);
  const backend = TestBed.inject(HttpTestingController);
  // Requests are sent asynchronously, so this repeats `expectOne` until the request exists, and
  // then answers it.
  const answer = (url: string, body: object, status = 200) =>
    vi.waitFor(() => backend.expectOne(url).flush(body, { status, statusText: 'Answer' }));

  // Isn't awaited yet, because the request needs the roles' address from the configuration, which
  // is only answered below.
  const deletion = TestBed.inject(RolesService).delete('7');
  TestBed.inject(AuthService).setLoaded();
  await answer('https://backend.test/config', {
    authInfo: { tenantIdx: 318 },
    profile,
    accessControl: { userScopes: '' },
    endpoints: { getRolesUrl: 'https://backend.test/roles' },
  });
  await answer('https://backend.test/roles/7', { message: 'The role is in use', details: '' }, 500);
  await expect(deletion).rejects.toMatchObject({ status: 500 });
  await fixture.whenStable();
  const toasts = [...fixture.nativeElement.querySelectorAll('app-toast-notification p')];
  expect(toasts.map(({ textContent }) => textContent)).toEqual(['The role is in use']);
});
