import { estimateClockOffset } from './live-call.model';

const currentServerTime = '2026-03-01T10:00:00Z';
const serverTime = Date.parse(currentServerTime);

// The request starts at `sent` and ends at `answered`, in seconds relative to the server's time.
it.each([
  ['is estimated from the middle of the first request', 0, 8, null, 4],
  ['stays the same if a slow answer does not contradict it', -1, 7, 0, 0],
  ['is corrected by a quick answer', 60, 60.2, 56, 60],
  ['is corrected after the clock was turned back', -60.2, -60, 0, -60],
])('the clock offset %s', (_, sent, answered, previousOffset, expected) => {
  const [clockAtRequest, clockAtAnswer] = [serverTime + sent * 1000, serverTime + answered * 1000];
  expect(
    estimateClockOffset({ currentServerTime, clockAtRequest, clockAtAnswer }, previousOffset),
  ).toBe(expected);
});
