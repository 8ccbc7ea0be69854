import { TestBed } from '@angular/core/testing';
import { AuthService } from '@core/auth/auth.service';
import { IPC_PLATFORM, WINDOW_CONFIG } from '@core/platform/window';
import { fake } from '@core/testing/fake';
import { ClassicWebphoneService } from './classic-webphone.service';

it.each([
  ['posts the token to the service', 'https://api.test/webphone', true],
  [
    'posts the token to a service on this computer without HTTPS',
    'http://localhost:4300/webphone',
    true,
  ],
  ['does not post the token over an unencrypted connection', 'http://api.test/webphone', false],
])('%s', async (_, integrationWebphoneUrl, isPosted) => {
  const posted: unknown[] = [];
  vi.spyOn(HTMLFormElement.prototype, 'submit').mockImplementation(function (
    this: HTMLFormElement,
  ) {
    posted.push([this.method, this.action, this.target, ...new FormData(this)]);
  });
  TestBed.configureTestingModule({
    providers: [
      fake(WINDOW_CONFIG, { integrationWebphoneUrl }),
      fake(AuthService, { getAccessToken: async () => 'secret' }),
    ],
  });
  await TestBed.inject(ClassicWebphoneService).open();
  const address = `${integrationWebphoneUrl}/Oauth/StartAdminAuth`;
  expect(posted).toEqual(isPosted ? [['post', address, '_blank', ['accessToken', 'secret']]] : []);
  expect(document.querySelector('form')).toBeNull();
});

it('opens only the address in the desktop host, which does not submit forms', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  const getAccessToken = vi.fn();
  TestBed.configureTestingModule({
    providers: [fake(IPC_PLATFORM, { type: 'Desktop' }), fake(AuthService, { getAccessToken })],
  });
  await TestBed.inject(ClassicWebphoneService).open();
  expect(String(open.mock.calls[0]?.[0])).toBe('https://backend.test/webphone');
  expect(getAccessToken).not.toHaveBeenCalled();
});
