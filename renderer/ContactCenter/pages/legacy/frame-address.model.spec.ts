import { buildFrameAddress, findTarget } from './frame-address.model';

const team = findTarget('team') ?? { path: '', screen: '' };
const webuiBaseUrl = 'https://console.test/Panel';
const none = { webuiBaseUrl, target: team, subPath: [], query: [], fragment: null, managed: null };
const page = `${webuiBaseUrl}/Veranta/team`;

it.each<[string, Partial<Parameters<typeof buildFrameAddress>[0]>, string | null]>([
  [
    'path, query and fragment',
    { subPath: ['groups'], query: [['tab', '1']], fragment: 'top' },
    `${page}/groups?tab=1#top`,
  ],
  [
    'the user whom a manager works for, whatever the route says',
    {
      query: [
        ['UserId', '1'],
        ['tab', '1'],
      ],
      managed: { tenantId: 'T7', userId: '12' },
    },
    `${page}?tab=1&InstanceId=T7&UserId=12`,
  ],
  [
    'special characters as they are in the route',
    { subPath: ['a/../b?c'], query: [['name', 'Ann & Bob=1#2']] },
    `${page}/a%2F..%2Fb%3Fc?name=Ann+%26+Bob%3D1%232`,
  ],
  ['no page outside the one that may be viewed', { subPath: ['..', 'account'] }, null],
])('frames %s', (_, request, expected) => {
  expect(buildFrameAddress({ ...none, ...request })).toBe(expected);
});

it('knows no page for other routes', () => {
  expect(['groups', 'constructor', undefined].map(findTarget)).toEqual([null, null, null]);
});
