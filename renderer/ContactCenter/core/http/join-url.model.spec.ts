/*
 * Checks that `joinUrl` keeps one slash after the base and encodes each segment.
 */
import { joinUrl } from './join-url.model';

it("encodes the segments, so that they can't change the rest of the path", () => {
  expect(joinUrl('https://a/users', '12')).toBe('https://a/users/12');
  expect(joinUrl('https://a/users/', '../x?y', '+1')).toBe('https://a/users/..%2Fx%3Fy/%2B1');
  // Encoding leaves dots unchanged, so these segments must be rejected.
  for (const segment of ['', '.', '..']) expect(() => joinUrl('https://a', segment)).toThrow();
});
