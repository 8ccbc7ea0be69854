/*
 * Covers how `StorageService` parses stored text and falls back to memory when a write throws, and
 * how `WindowUnloadController` guards and handles leaving. The storage tests use the global
 * `localStorage`. The unload test injects a bare `EventTarget` as the window and calls the
 * handlers that the controller assigned to it.
 */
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
  // "abc" makes `JSON.parse` throw, which the service logs before returning null. "0" is a
  // non-empty string, so it is parsed to the number 0.
  vi.spyOn(console, 'error').mockReturnValue();
  localStorage.setItem('key', text);
  expect(TestBed.inject(StorageService).getItem('key')).toEqual(value);
});

it('keeps a value in memory while the storage is full, until another window stores a newer one', () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  localStorage.setItem('key', '"old"');
  const storageService = TestBed.inject(StorageService);
  // `localStorage` inherits `setItem` from this prototype, so the write inside the wrapper throws
  // too.
  const setItem = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('The storage is full', 'QuotaExceededError');
  });
  storageService.setItem('key', 'typed');
  setItem.mockRestore();
  expect(storageService.getItem('key')).toBe('typed');
  // Until here the storage held "old", the text recorded when the write failed, so "typed" won. A
  // different text now takes precedence.
  localStorage.setItem('key', '"newer"');
  expect(storageService.getItem('key')).toBe('newer');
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
  controller.leaveWhenWorkIsFinished(leave); // The user decides to stay.
  controller.updateBeforeUnloadValue('message-editor', false);
  expect(asksBeforeLeaving()).toBe(false);
  // Once directly from `leaveWhenWorkIsFinished`, and again when removing "message-editor" emptied
  // the set.
  expect(leave).toHaveBeenCalledTimes(2);

  const callbacksRun: string[] = [];
  vi.spyOn(console, 'error').mockReturnValue();
  controller.registerUnload(() => {
    throw new Error('lost');
  });
  // The trailing call runs the returned remover at once.
  controller.registerUnload(() => callbacksRun.push('removed'))();
  controller.registerUnload(() => callbacksRun.push('calls'));
  window.onpagehide?.(new PageTransitionEvent('pagehide'));
  expect(callbacksRun).toEqual(['calls']);
});
