import type {
  AccountAccess,
  ApiIntegrationAccess,
  BasicAccess,
  BusinessNumbersAccess,
  UserOperation,
} from '@data/roles/role.model';
import * as PermissionActions from './permission-actions.model';
import * as PermissionTexts from './permission-texts.model';

/** An action on a resource, as the signed-in user's rights name it. */
export type Right = readonly [action: string, scope: string];
export type MayGrant = (...rights: readonly Right[]) => boolean;

/** An area whose "View & manage" consists of rights that are given one by one. */
export type OptionArea<Value extends string> = {
  options: readonly { value: Value; label: string; rights: readonly Right[] }[];
  /** What the signed-in user needs to grant "Only view". */
  viewRight: Right;
  resultingAction: (rights: readonly Value[]) => BasicAccess;
  /** What "No access" is sent as. */
  noAccess: readonly Value[];
  /** Sent with "View & manage" in front of its rights. */
  managing: readonly Value[];
};

const userKinds = ['agent', 'manager', 'custom'];
const forAllKinds = (action: string, path = ''): Right[] =>
  userKinds.map((kind) => [action, `user:${kind}${path}`]);

const numbersRights = { edit: 'edit', add: 'create', delete: 'delete' } as const;
export const numbersArea: OptionArea<BusinessNumbersAccess> = {
  options: PermissionTexts.NumbersEditOptions.map((value) => ({
    value,
    label: PermissionTexts.BusinessNumbersAccessLabels[value],
    rights: [[numbersRights[value], 'numbers']],
  })),
  viewRight: ['view', 'numbers'],
  resultingAction: PermissionActions.resultingBasicActionForNumbers,
  noAccess: ['none'],
  managing: [],
};

const apiScopes = { editApiAndKeys: 'keys', editWebhooks: 'webhooks' } as const;
export const apiArea: OptionArea<ApiIntegrationAccess> = {
  options: PermissionTexts.ApiEditOptions.map((value) => ({
    value,
    label: `Edit ${PermissionTexts.ApiIntegrationAccessLabels[value]}`,
    rights: [['full', `integrations:api:${apiScopes[value]}`]],
  })),
  viewRight: ['view', 'integrations:api'],
  resultingAction: PermissionActions.resultingBasicActionForApi,
  noAccess: ['none'],
  managing: [],
};

const accountScopes = { refill: 'minutes', editSubscription: 'subscription' } as const;
export const accountArea: OptionArea<AccountAccess> = {
  options: PermissionTexts.AccountEditOptions.map((value) => ({
    value,
    label: PermissionTexts.AccountOptionLabels[value],
    rights: [['full', `account:${accountScopes[value]}`]],
  })),
  viewRight: ['view', 'account'],
  resultingAction: PermissionActions.resultingBasicActionForAccount,
  noAccess: [],
  managing: ['view'],
};

const operationRights = {
  edit: forAllKinds('edit', ':profile'),
  invite: forAllKinds('create'),
  delete: forAllKinds('delete'),
};
export const membersArea: OptionArea<UserOperation> = {
  options: PermissionTexts.UserEditOperations.map((value) => ({
    value,
    label: PermissionTexts.UserOperationLabels[value],
    rights: operationRights[value],
  })),
  viewRight: ['view', 'user'],
  resultingAction: PermissionActions.resultingBasicActionForUsers,
  noAccess: [],
  managing: [],
};

/** What the signed-in user needs to grant operations on administrators, too. */
export const adminRights: Readonly<Partial<Record<UserOperation, Right>>> = {
  edit: ['edit', 'user:admin:profile'],
  invite: ['create', 'user:admin'],
  delete: ['delete', 'user:admin'],
};

/** The boxes keep their state while another action is chosen. */
export type AreaChoice<Value extends string> = {
  action: BasicAccess;
  checked: ReadonlySet<Value>;
};

export function readChoice<Value extends string>(
  { options, resultingAction }: OptionArea<Value>,
  rights: readonly Value[],
): AreaChoice<Value> {
  const held = options.filter(({ value }) => rights.includes(value));
  return { action: resultingAction(rights), checked: new Set(held.map(({ value }) => value)) };
}

/** Returns the rights that the screen shows, also those that the signed-in user may not grant. */
export function listRights<Value extends string>(
  { options, noAccess, managing }: OptionArea<Value>,
  { action, checked }: AreaChoice<Value>,
): Value[] {
  if (action === 'none') return [...noAccess];
  if (action === 'view') return ['view' as Value];
  const held = options.filter(({ value }) => checked.has(value));
  return [...managing, ...held.map(({ value }) => value)];
}

/** "View & manage" without a box checks all that the signed-in user may grant. */
export function chooseAction<Value extends string>(
  { options }: OptionArea<Value>,
  { checked }: AreaChoice<Value>,
  action: BasicAccess,
  mayGrant: MayGrant,
): AreaChoice<Value> {
  if (action !== 'edit' || checked.size > 0) return { action, checked };
  const allowed = options.filter(({ rights }) => mayGrant(...rights));
  return { action, checked: new Set(allowed.map(({ value }) => value)) };
}

/** Without a box left, "View & manage" becomes "Only view". */
export function toggleRight<Value extends string>(
  { options }: OptionArea<Value>,
  { action, checked }: AreaChoice<Value>,
  toggled: Value,
  mayGrant: MayGrant,
): AreaChoice<Value> {
  const option = options.find(({ value }) => value === toggled);
  if (!option || !mayGrant(...option.rights)) throw new Error(`Option not allowed ${toggled}`);
  const rest = new Set(checked);
  if (!rest.delete(toggled)) rest.add(toggled);
  return { action: action === 'edit' && rest.size === 0 ? 'view' : action, checked: rest };
}
