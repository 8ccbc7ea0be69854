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

it('holds the page while any work is unfinished, and ends the features when it goes', () => {
  const window = new EventTarget() as Window & typeof globalThis;
  TestBed.configureTestingModule({ providers: [{ provide: WINDOW, useValue: window }] });
  const controller = TestBed.inject(WindowUnloadController);
  const isHeld = () => {
    const event = new Event('beforeunload', { cancelable: true });
    window.onbeforeunload?.(event);
    return event.defaultPrevented;
  };
  controller.updateBeforeUnloadValue('webphone', false);
  controller.updateBeforeUnloadValue('message-editor', true);
  expect(isHeld()).toBe(true);
  const leave = vi.fn();
  controller.leaveWhenFinished(leave); // The user stays.
  controller.updateBeforeUnloadValue('message-editor', false);
  expect(isHeld()).toBe(false);
  expect(leave).toHaveBeenCalledTimes(2);

  const ended: string[] = [];
  vi.spyOn(console, 'error').mockReturnValue();
  controller.registerUnload(() => {
    throw new Error('lost');
  });
  controller.registerUnload(() => ended.push('left'))();
  controller.registerUnload(() => ended.push('calls'));
  window.onpagehide?.(new PageTransitionEvent('pagehide'));
  expect(ended).toEqual(['calls']);
});
