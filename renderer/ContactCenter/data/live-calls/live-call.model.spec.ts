import { measureSkew } from './live-call.model';

const currentServerTime = '2026-03-01T10:00:00Z';
const serverTime = Date.parse(currentServerTime);

// The request began, and was answered, so many seconds after the server's time by this computer's clock.
it.each([
  ['takes the middle of the first request', 0, 8, null, 4],
  ['stays when a slow answer allows it', -1, 7, 0, 0],
  ['follows a quick answer', 60, 60.2, 56, 60],
  ['follows a clock that was turned back', -60.2, -60, 0, -60],
])('the skew %s', (_, sent, answered, known, expected) => {
  const [sentAt, answeredAt] = [serverTime + sent * 1000, serverTime + answered * 1000];
  expect(measureSkew({ currentServerTime, sentAt, answeredAt }, known)).toBe(expected);
});
