/*
 * Checks when a new call moves the user to '/agent', by changing the page and the call store in
 * turn. All steps share one store and one listener, so their order matters: a callid from an
 * earlier step is no longer new in a later one.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { dataProviders } from '@data/data.providers';
import { NullComponent } from '@ui-kit/null.component';
import { WebphoneCallStore } from '../calls/webphone-call.store';
import { createCall, createParty } from '../calls/testing/create-call';
import { CallRedirectionListener } from './call-redirection.listener';

it('opens the agent page for each new call with a client, but not for older calls', async () => {
  TestBed.configureTestingModule({
    providers: [dataProviders, provideRouter([{ path: '**', component: NullComponent }])],
  });
  const router = TestBed.inject(Router);
  const store = TestBed.inject(WebphoneCallStore);
  TestBed.inject(CallRedirectionListener).init();
  const startedParty = createParty('+15125550101');
  const goesAfter = async (callid: string) => {
    store.set([createCall({ callid, startedParty })]);
    // Navigation finishes in promise callbacks, so let a macrotask pass before reading the URL.
    await new Promise((resolve) => setTimeout(resolve));
    return router.url;
  };

  await router.navigateByUrl('/reports');
  expect(await goesAfter('first')).toBe('/reports');
  await router.navigateByUrl('/supervisor');
  expect(await goesAfter('first')).toBe('/supervisor');
  await router.navigateByUrl('/reports');
  // 'second' is as new as 'third' below, but '/reports' stays open, while '/supervisor' gives way
  // to '/agent'.
  expect(await goesAfter('second')).toBe('/reports');
  await router.navigateByUrl('/supervisor');
  expect(await goesAfter('third')).toBe('/agent');
  await router.navigateByUrl('/supervisor');
  // 'third' stays in the list, so only 'fourth' can cause the redirect.
  const calls = ['third', 'fourth'].map((callid) => createCall({ callid, startedParty }));
  store.set(calls);
  await vi.waitFor(() => expect(router.url).toBe('/agent'));
});
