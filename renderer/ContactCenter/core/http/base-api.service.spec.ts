/*
 * Tests the base class through a minimal service, with a fake configuration query and a fake HTTP
 * backend. The tests decide when the endpoints arrive by emitting them from a subject.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { fake } from '@core/testing/fake';
import { firstValueFrom, Subject } from 'rxjs';
import { ConfigStateQuery } from '../config/config-state.query';
import type { Endpoints } from '../config/config-document.model';
import { BaseApiService } from './base-api.service';

class UsersApiService extends BaseApiService {
  protected readonly serviceLogName = 'UsersApiService';

  load(): Promise<unknown> {
    const request = (url: string) => this.$http.get(url);
    return firstValueFrom(this.withConfigEndpoints((all) => all.getUsersUrl, request, 'load'));
  }
}

/**
 * A subject doesn't replay values, so a test must call `load` before it emits. `firstValueFrom`
 * subscribes immediately, so no emission is missed.
 */
const endpoints$ = new Subject<Endpoints>();

beforeEach(() => {
  const configQuery = { getEndpoints: () => endpoints$ };
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      fake(ConfigStateQuery, configQuery),
    ],
  });
});

it("doesn't send a request again when the configuration is reloaded", async () => {
  // The service injects its dependencies in field initializers, which requires an injection
  // context.
  const loading = TestBed.runInInjectionContext(() => new UsersApiService()).load();
  endpoints$.next({ getUsersUrl: 'https://backend.test/users' });
  // Stands for a reload while the first request is still in flight. If the service listened to it,
  // `switchMap` would cancel that request and send one to the other URL.
  endpoints$.next({ getUsersUrl: 'https://backend.test/other' });
  const backend = TestBed.inject(HttpTestingController);
  backend.expectOne('https://backend.test/users').flush('Ann');
  expect(await loading).toBe('Ann');
  // Fails if a request is still open.
  backend.verify();
});

it('names the service and the operation in the error for a missing endpoint', async () => {
  const loading = TestBed.runInInjectionContext(() => new UsersApiService()).load();
  // The configuration has loaded but lacks the URL, so the promise rejects before a request is
  // sent.
  endpoints$.next({});
  await expect(loading).rejects.toThrow('*** not found in the config: "*** UsersApiService:load"');
});
