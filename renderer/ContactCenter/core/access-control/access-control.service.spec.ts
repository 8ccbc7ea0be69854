import { computed } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ACCESS_CONTROL_CONFIG } from './access-control.config';
import { AccessControlService } from './access-control.service';

const parsingErrorHandler = vi.fn();

function createService(scope: string) {
  const useValue = { scope, parsingErrorHandler };
  TestBed.configureTestingModule({ providers: [{ provide: ACCESS_CONTROL_CONFIG, useValue }] });
  return TestBed.inject(AccessControlService);
}

it('tells of new rights, and only of new ones', () => {
  const accessControl = createService('reports.view statuses.view');
  const mayEdit = computed(() => accessControl.isAllowed('edit', 'statuses'));
  const [followed, ended] = [vi.fn(), vi.fn()];
  accessControl.registerUpdateHandler(followed);
  accessControl.unregisterUpdateHandler(accessControl.registerUpdateHandler(ended));
  expect(mayEdit()).toBe(false);

  accessControl.updateScope('reports.view\nstatuses.view');
  expect(followed).not.toHaveBeenCalled();
  accessControl.updateScope('statuses.view reports.view');
  accessControl.updateScope('statuses.full telecom:bn+15550100000.edit');

  expect(followed).toHaveBeenCalledTimes(2);
  expect(ended).not.toHaveBeenCalled();
  expect(mayEdit()).toBe(true);
  expect(accessControl.isNumberAllowed('+15550100000', 'edit')).toBe(true);
});

it('withdraws every right when an item is unreadable, until valid rights come', () => {
  const accessControl = createService('reports.view reports.exports.full');
  expect(accessControl.isAllowed('view', 'reports')).toBe(false);
  expect(parsingErrorHandler.mock.lastCall?.[0].message).toBe(
    'Invalid scope source: reports.exports.full',
  );
  accessControl.updateScope('reports.view');
  expect(accessControl.isAllowed('view', 'reports')).toBe(true);
});
