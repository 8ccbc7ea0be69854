import type {
  AccountAccess,
  ApiIntegrationAccess,
  BasicAccess,
  BusinessNumbersAccess,
  UserOperation,
} from '@data/roles/role.model';
import * as PermissionActions from './permission-actions.model';
import * as PermissionTexts from './permission-texts.model';

/** An action and the resource that it applies to, such as "create" and "user:admin". */
export type Right = readonly [action: string, scope: string];
export type MayGrant = (...rights: readonly Right[]) => boolean;

/** A section of the role editor in which "View & manage" has a checkbox for each separate right. */
export type OptionArea<Value extends string> = {
  options: readonly { value: Value; label: string; rights: readonly Right[] }[];
  /** The right that the signed-in user needs to grant "Only view". */
  viewRight: Right;
  resultingAction: (rights: readonly Value[]) => BasicAccess;
  /** The values that are saved for "No access". */
  noAccess: readonly Value[];
  /** The values that are saved for "View & manage", in front of the checked rights. */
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

/** The rights that the signed-in user needs to let a role edit, invite or delete administrators. */
export const adminRights: Readonly<Partial<Record<UserOperation, Right>>> = {
  edit: ['edit', 'user:admin:profile'],
  invite: ['create', 'user:admin'],
  delete: ['delete', 'user:admin'],
};

/** `checked` also contains the checked rights while "Only view" or "No access" is selected. */
export type AreaChoice<Value extends string> = {
  action: BasicAccess;
  checked: ReadonlySet<Value>;
};

export function readChoice<Value extends string>(
  { options, resultingAction }: OptionArea<Value>,
  rights: readonly Value[],
): AreaChoice<Value> {
  const checkedOptions = options.filter(({ value }) => rights.includes(value));
  return {
    action: resultingAction(rights),
    checked: new Set(checkedOptions.map(({ value }) => value)),
  };
}

/** Converts the user's choice to the rights that are saved with the role. */
export function listRights<Value extends string>(
  { options, noAccess, managing }: OptionArea<Value>,
  { action, checked }: AreaChoice<Value>,
): Value[] {
  if (action === 'none') return [...noAccess];
  if (action === 'view') return ['view' as Value];
  const checkedOptions = options.filter(({ value }) => checked.has(value));
  return [...managing, ...checkedOptions.map(({ value }) => value)];
}

/**
 * Selects an action. If no right is checked yet, selecting "View & manage" checks all rights that
 * the signed-in user may grant.
 */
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

/** Checks or unchecks a right. Unchecking the last one changes "View & manage" to "Only view". */
export function toggleRight<Value extends string>(
  { options }: OptionArea<Value>,
  { action, checked }: AreaChoice<Value>,
  toggled: Value,
  mayGrant: MayGrant,
): AreaChoice<Value> {
  const option = options.find(({ value }) => value === toggled);
  if (!option || !mayGrant(...option.rights)) throw new Error(`Option not allowed ${toggled}`);
  const newChecked = new Set(checked);
  if (!newChecked.delete(toggled)) newChecked.add(toggled);
  return {
    action: action === 'edit' && newChecked.size === 0 ? 'view' : action,
    checked: newChecked,
  };
}
