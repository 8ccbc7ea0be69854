/*
 * Tests how `AccessControlService` applies new rights. Each test gets its service from
 * `createService`, then replaces the rights through `updateScope` and checks the handlers or the
 * granted actions.
 */
import { computed } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fake } from '@core/testing/fake';
import { ACCESS_CONTROL_CONFIG } from './access-control.config';
import { AccessControlService } from './access-control.service';

const parsingErrorHandler = vi.fn();

function createService(scope: string) {
  const config = { scope, parsingErrorHandler };
  TestBed.configureTestingModule({ providers: [fake(ACCESS_CONTROL_CONFIG, config)] });
  return TestBed.inject(AccessControlService);
}

it('calls the update handlers only when the rights have changed', () => {
  const accessControl = createService('reports.view statuses.view');
  const mayEdit = computed(() => accessControl.isAllowed('edit', 'statuses'));
  const [handler, unregisteredHandler] = [vi.fn(), vi.fn()];
  accessControl.registerUpdateHandler(handler);
  const handle = accessControl.registerUpdateHandler(unregisteredHandler);
  accessControl.unregisterUpdateHandler(handle);
  // This first read caches false in the `computed`, so the true at the end shows that the signal
  // makes it recalculate.
  expect(mayEdit()).toBe(false);

  accessControl.updateScope('reports.view\nstatuses.view');
  expect(handler).not.toHaveBeenCalled();
  // The same rights in a different order count as a change, because `isSameScope` ignores only
  // white space. This is the first of the two expected calls.
  accessControl.updateScope('statuses.view reports.view');
  accessControl.updateScope('statuses.full telecom:bn+15550100000.edit');

  expect(handler).toHaveBeenCalledTimes(2);
  expect(unregisteredHandler).not.toHaveBeenCalled();
  expect(mayEdit()).toBe(true);
  expect(accessControl.isNumberAllowed('+15550100000', 'edit')).toBe(true);
});

it('grants no right at all while one item of the rights is invalid', () => {
  // Two dots split 'reports.exports.full' into three parts, so `parseScope` throws and the valid
  // 'reports.view' is dropped too.
  const accessControl = createService('reports.view reports.exports.full');
  expect(accessControl.isAllowed('view', 'reports')).toBe(false);
  expect(parsingErrorHandler.mock.lastCall?.[0].message).toBe(
    'Invalid scope source: reports.exports.full',
  );
  accessControl.updateScope('reports.view');
  expect(accessControl.isAllowed('view', 'reports')).toBe(true);
});
