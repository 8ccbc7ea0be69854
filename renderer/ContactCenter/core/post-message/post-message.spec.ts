/*
 * Dispatches a `MessageEvent` to `PostMessageReceiverService` and compares everything its stream
 * emits with an expected list. A separate test checks which origin `parseUrlDomain` extracts and
 * when it throws. A bare `EventTarget` stands in for the window, so no frame is needed.
 */
import { TestBed } from '@angular/core/testing';
import { fake } from '../testing/fake';
import { parseUrlDomain } from './post-message.model';
import { POSTMESSAGE_CONFIG, PostMessageReceiverService } from './post-message-receiver.service';

const targetOrigin = 'https://console.test';
const logout = { event: 'logout', data: {} };

it.each([
  ['emits a message in JSON once', targetOrigin, JSON.stringify(logout), [logout]],
  ['emits a message that is an object once', targetOrigin, logout, [logout]],
  ['ignores a message from another origin', 'http://console.test', logout, []],
  ['ignores a message without an event', targetOrigin, 'ping', []],
  ['ignores a text that is not JSON', targetOrigin, 'an event', []],
  ['ignores an empty message', targetOrigin, null, []],
])('%s', (_, origin, data, expected) => {
  TestBed.configureTestingModule({ providers: [fake(POSTMESSAGE_CONFIG, { targetOrigin })] });
  const service = TestBed.inject(PostMessageReceiverService);
  const received: unknown[] = [];
  // The stream doesn't replay, so this must come before the event is dispatched.
  service.subject$.subscribe((message) => received.push(message));
  const window = new EventTarget() as Window;
  service.initPostmessageSync(window);
  // Both calls pass the same function, which an event target registers once. Otherwise the
  // accepted messages would arrive twice.
  service.initPostmessageSync(window);
  window.dispatchEvent(new MessageEvent('message', { origin, data }));
  expect(received).toEqual(expected);
});

it('returns the origin of an address, including its port', () => {
  expect(parseUrlDomain('http://localhost:4300/Panel')).toBe('http://localhost:4300');
  // The pattern requires a slash after the host, so this address is rejected.
  expect(() => parseUrlDomain('https://console.test')).toThrow(
    'cound not parse domain from url = https://console.test',
  );
});
