/*
 * Checks which requests a user may see and which actions the menu of another user offers. Each
 * case passes a string of granted scopes to `setUp`, which replaces the configuration and the
 * queries with fakes, so the services under test run with the real access control.
 */
import { TestBed } from '@angular/core/testing';
import { ACCESS_CONTROL_CONFIG } from '@core/access-control/access-control.config';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { of } from 'rxjs';
import { BusinessNumbersQuery } from '../business-numbers/business-numbers.query';
import { RolesQuery } from '../roles/roles.query';
import type { User } from '../users/user.model';
import { RequestsControlService } from './requests-control.service';
import { UserAccessControlService } from './user-access-control.service';

function setUp(scope: string, managerUserId?: string) {
  const configStateQuery = {
    // Emits undefined if the test names no manager.
    getValue: () => ({ profile: { userGuid: 'me' } }),
    $managerInfo: of(managerUserId && { managerUserId }),
  };
  // Every role except "TenantAdmin" counts as covered by the signed-in user's rights.
  const selectById = (id: string) => of({ isCovered: id !== 'TenantAdmin' });
  TestBed.configureTestingModule({
    providers: [
      { provide: ACCESS_CONTROL_CONFIG, useValue: { scope } },
      { provide: ConfigStateQuery, useValue: configStateQuery },
      { provide: RolesQuery, useValue: { selectById } },
      { provide: BusinessNumbersQuery, useValue: {} },
    ],
  });
}

// The plus sign belongs to the ID, so "bn:+15550100000" asks for "journal:calls:bn+15550100000",
// which is granted. As a message it asks for "journal:messages" and fails. "uid:me" passes by
// matching the profile, without a scope. "grid:17" passes even for a message, because workgroups
// are checked with their calls scope. Without "call" or "msg" the answer is false.
it.each([
  [['call', 'bn:+15550100000'], true],
  [['call', 'bn:+15550109999'], false],
  [['msg', 'bn:+15550100000'], false],
  [['msg', 'uid:me'], true],
  [['msg', 'uid:ann'], false],
  [['msg', 'grid:17'], true],
  [['call', 'grid:empty'], false],
  [['bn:+15550100000'], false],
  [[], false],
])('decides whether the user may see a request with the scopes %o', (scopes, isAllowed) => {
  setUp('journal:calls:bn+15550100000.full journal:calls:grid+17.full');
  expect(TestBed.inject(RequestsControlService).hasRequestAccess(scopes)).toBe(isAllowed);
});

it.each([
  ['user:agent.supervise', 'TenantAgent', true],
  ['user:agent.edit', 'TenantAgent', false],
  ['user.full', 'TenantAdmin', false], // The user lacks some of an administrator's rights
])(
  'decides with the right "%s" whether the user may supervise a %s',
  async (scope, role, isAllowed) => {
    setUp(scope);
    expect(await TestBed.inject(UserAccessControlService).maySupervise(role)).toBe(isAllowed);
  },
);

/**
 * The base user for the menu cases, each of which overrides only the fields it is about.
 */
const agent = { id: 7, role: 'TenantAgent', managerResetsPasswordMode: 'SetPassword' } as User;

it.each<[string, string, Partial<User>, string[]]>([
  ['every action', 'user.full', {}, ['copy', 'edit', 'change-password', 'supervise', 'delete']],
  ['only actions that the scopes allow', 'user:agent.delete', {}, ['delete']],
  [
    'nothing for a role with more rights than the signed-in user',
    'user.full',
    { role: 'TenantAdmin' },
    [],
  ],
  [
    'a password reset if managers cannot set passwords',
    'user:agent:profile.edit',
    { managerResetsPasswordMode: 'SendLink' },
    ['edit', 'reset-password', 'supervise'],
  ],
  [
    'only profile actions for the signed-in user',
    'user.full profile.full',
    { is_me: true },
    ['copy', 'edit', 'change-password'],
  ],
])('the menu of a user offers %s', async (_, scope, fields, actions) => {
  // The manager's user ID is the agent's ID 7 as text.
  setUp(scope, '7');
  const service = TestBed.inject(UserAccessControlService);
  const map = await service.getActionsMapForUser({ ...agent, ...fields });
  // A map keeps its insertion order, so this checks the order of the actions as well.
  expect([...map.keys()]).toEqual(actions);
  // The fallback lets cases without an edit action, or without this field, pass.
  expect(map.get('edit')?.restrictedByManage ?? true).toBe(true);
});
