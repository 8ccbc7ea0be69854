/*
 * Checks which iframe addresses are built from a route and which routes have no page. Each table
 * row overrides only the fields of a neutral request that matter to its case.
 */
import { buildFrameAddress, findTarget } from './frame-address.model';

/**
 * `findTarget` can return null, so the fallback satisfies the type. If the lookup failed, its
 * empty path would make the address comparisons below fail, because they expect `/Veranta/team`.
 */
const team = findTarget('team') ?? { path: '', screen: '' };
const webuiBaseUrl = 'https://console.test/Panel';
/**
 * A request without sub-path, query, fragment or managed user. On its own it would give exactly
 * `page`.
 */
const none = {
  webuiBaseUrl,
  target: team,
  subPath: [],
  query: [],
  fragment: null,
  managedUser: null,
};
const page = `${webuiBaseUrl}/Veranta/team`;

it.each<[string, Partial<Parameters<typeof buildFrameAddress>[0]>, string | null]>([
  [
    'the path, the query and the fragment of the route',
    { subPath: ['groups'], query: [['tab', '1']], fragment: 'top' },
    `${page}/groups?tab=1#top`,
  ],
  [
    'the page of the user whom the manager acts for, even if the route names another user',
    {
      query: [
        ['UserId', '1'],
        ['tab', '1'],
      ],
      managedUser: { tenantId: 'T7', userId: '12' },
    },
    `${page}?tab=1&InstanceId=T7&UserId=12`,
  ],
  [
    'special characters of the route, which it encodes',
    { subPath: ['a/../b?c'], query: [['name', 'Ann & Bob=1#2']] },
    `${page}/a%2F..%2Fb%3Fc?name=Ann+%26+Bob%3D1%232`,
  ],
  ['nothing if the path leads out of the permitted page', { subPath: ['..', 'account'] }, null],
])('frames %s', (_, request, expected) => {
  expect(buildFrameAddress({ ...none, ...request })).toBe(expected);
});

// `constructor` is a property that every plain object inherits, so a lookup without the
// own-property check would return a function instead of null.
it('finds no page for unknown routes', () => {
  expect(['groups', 'constructor', undefined].map(findTarget)).toEqual([null, null, null]);
});
