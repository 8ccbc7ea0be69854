/*
 * Sends a request through the real `HttpClient` and interceptor with a fake backend, and compares
 * what is logged with what is sent. Each case runs once with a desktop host and once with null as
 * the platform.
 */
import {
  HTTP_INTERCEPTORS,
  HttpClient,
  provideHttpClient,
  withInterceptorsFromDi,
} from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { fake } from '@core/testing/fake';
import { IPC_PLATFORM, WINDOW_CONFIG } from '../platform/window';
import { LoggerInterceptor } from './logger.interceptor';

it.each([
  ['logs the address without its secrets in the desktop host', true],
  ['logs nothing in a plain browser', false],
])('%s', (_, isDesktop) => {
  const log = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(withInterceptorsFromDi()),
      provideHttpClientTesting(),
      { provide: HTTP_INTERCEPTORS, useExisting: LoggerInterceptor, multi: true },
      { provide: IPC_PLATFORM, useValue: isDesktop ? { console: { log } } : null },
      fake(WINDOW_CONFIG, { authQueryParam: 'webtoken' }),
    ],
  });
  const params = { tab: 1, webtoken: 'secret' };
  // `HttpClient` sends nothing until something subscribes.
  TestBed.inject(HttpClient).get('https://api.brevane.example/users', { params }).subscribe();

  const line = [
    '[LoggerInterceptor]: Request:',
    'https://api.brevane.example/users?tab=1&webtoken=***',
  ];
  // In the browser case, the expected list of calls is empty.
  expect(log.mock.calls).toEqual(isDesktop ? [line] : []);
  // Only the logged address is masked. The request itself must still carry the real value, and
  // `expectOne` throws unless exactly one request matches.
  TestBed.inject(HttpTestingController).expectOne(
    ({ params }) => params.get('webtoken') === 'secret',
  );
});
