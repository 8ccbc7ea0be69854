import { TestBed } from '@angular/core/testing';
import { fake } from '../testing/fake';
import { parseUrlDomain } from './post-message.model';
import { POSTMESSAGE_CONFIG, PostMessageReceiverService } from './post-message-receiver.service';

const targetOrigin = 'https://console.test';
const logout = { event: 'logout', data: {} };

it.each([
  ['a record as text', targetOrigin, JSON.stringify(logout), [logout]],
  ['a record as it is', targetOrigin, logout, [logout]],
  ['nothing from another scheme', 'http://console.test', logout, []],
  ['nothing that has no event', targetOrigin, 'ping', []],
  ['nothing that only mentions events', targetOrigin, 'an event', []],
  ['nothing that is empty', targetOrigin, null, []],
])('publishes %s, once', (_, origin, data, expected) => {
  TestBed.configureTestingModule({ providers: [fake(POSTMESSAGE_CONFIG, { targetOrigin })] });
  const service = TestBed.inject(PostMessageReceiverService);
  const received: unknown[] = [];
  service.subject$.subscribe((message) => received.push(message));
  const window = new EventTarget() as Window;
  service.initPostmessageSync(window);
  service.initPostmessageSync(window);
  window.dispatchEvent(new MessageEvent('message', { origin, data }));
  expect(received).toEqual(expected);
});

it('takes the origin of an address, its port included', () => {
  expect(parseUrlDomain('http://localhost:4300/Panel')).toBe('http://localhost:4300');
  expect(() => parseUrlDomain('https://console.test')).toThrow(
    'cound not parse domain from url = https://console.test',
  );
});
