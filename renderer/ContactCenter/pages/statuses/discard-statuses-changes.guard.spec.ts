/*
 * Runs the guard with and without changes, and plays the user's part by answering the modal.
 */
import { TestBed } from '@angular/core/testing';
import type { ActivatedRouteSnapshot, RouterStateSnapshot } from '@angular/router';
import { ModalService, type ModalResult } from '@ui-kit/modal/modal.service';
import { firstValueFrom, type Observable, of } from 'rxjs';
import { discardStatusesChangesGuard } from './discard-statuses-changes.guard';

const leave = (isChanged: boolean): Promise<unknown> => {
  // Empty objects will do, because the guard reads only the component's `hasChanges$`.
  const [route, state] = [{} as ActivatedRouteSnapshot, {} as RouterStateSnapshot];
  const answer = TestBed.runInInjectionContext(() =>
    discardStatusesChangesGuard({ hasChanges$: of(isChanged) }, route, state, state),
  );
  return firstValueFrom(answer as Observable<unknown>);
};

it('lets the user leave without a question if there are no changes', async () => {
  expect(await leave(false)).toBe(true);
});

it.each<[ModalResult, boolean]>([
  ['confirmed', true],
  ['cancelled', false],
  ['closed', false],
])('asks whether to discard changes, and after "%s" returns %s', async (answer, mayLeave) => {
  // Not awaited yet, because the promise settles only after the answer on the next line. The guard
  // has already asked by then, since `of` emits synchronously.
  const leaving = leave(true);
  TestBed.inject(ModalService).confirmModal(answer);
  expect(await leaving).toBe(mayLeave);
});
