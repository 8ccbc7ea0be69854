import { TestBed } from '@angular/core/testing';
import { StorageService } from './storage.service';
import { WINDOW } from './window';
import { WindowUnloadController } from './window-unload.controller';

it.each([
  ['abc', null],
  ['', null],
  ['0', 0],
  ['{"a":[1]}', { a: [1] }],
])('reads the stored text "%s" as %j', (text, value) => {
  vi.spyOn(console, 'error').mockReturnValue();
  localStorage.setItem('key', text);
  expect(TestBed.inject(StorageService).getItem('key')).toEqual(value);
});

it('asks before leaving while any work is unfinished, and runs the callbacks on leaving', () => {
  const window = new EventTarget() as Window & typeof globalThis;
  TestBed.configureTestingModule({ providers: [{ provide: WINDOW, useValue: window }] });
  const controller = TestBed.inject(WindowUnloadController);
  const asksBeforeLeaving = () => {
    const event = new Event('beforeunload', { cancelable: true });
    window.onbeforeunload?.(event);
    return event.defaultPrevented;
  };
  controller.updateBeforeUnloadValue('webphone', false);
  controller.updateBeforeUnloadValue('message-editor', true);
  expect(asksBeforeLeaving()).toBe(true);
  const leave = vi.fn();
  controller.leaveWhenFinished(leave); // The user stays.
  controller.updateBeforeUnloadValue('message-editor', false);
  expect(asksBeforeLeaving()).toBe(false);
  expect(leave).toHaveBeenCalledTimes(2);

  const callbacksRun: string[] = [];
  vi.spyOn(console, 'error').mockReturnValue();
  controller.registerUnload(() => {
    throw new Error('lost');
  });
  controller.registerUnload(() => callbacksRun.push('removed'))();
  controller.registerUnload(() => callbacksRun.push('calls'));
  window.onpagehide?.(new PageTransitionEvent('pagehide'));
  expect(callbacksRun).toEqual(['calls']);
});
