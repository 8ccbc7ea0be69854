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

/**
 * A section of the role editor. If the user selects "View & manage", checkboxes for the `options`
 * appear.
 */
export type OptionArea<Value extends string> = {
  options: readonly {
    value: Value;
    label: string;
    /** The rights that the signed-in user must have to check the option. */
    requiredRights: readonly Right[];
  }[];
  /** The right that the signed-in user must have to select "Only view". */
  viewRight: Right;
  resultingAction: (savedValues: readonly Value[]) => BasicAccess;
  /** The values that are saved for "No access". */
  noAccessValues: readonly Value[];
  /** Values that "View & manage" always includes, whichever options are checked. */
  managingValues: readonly Value[];
};

const userKinds = ['agent', 'manager', 'custom'];
const forAllKinds = (action: string, path = ''): Right[] =>
  userKinds.map((kind) => [action, `user:${kind}${path}`]);

const numbersRights = { edit: 'edit', add: 'create', delete: 'delete' } as const;
export const numbersArea: OptionArea<BusinessNumbersAccess> = {
  options: PermissionTexts.NumbersEditOptions.map((value) => ({
    value,
    label: PermissionTexts.BusinessNumbersAccessLabels[value],
    requiredRights: [[numbersRights[value], 'numbers']],
  })),
  viewRight: ['view', 'numbers'],
  resultingAction: PermissionActions.resultingBasicActionForNumbers,
  noAccessValues: ['none'],
  managingValues: [],
};

const apiScopes = { editApiAndKeys: 'keys', editWebhooks: 'webhooks' } as const;
export const apiArea: OptionArea<ApiIntegrationAccess> = {
  options: PermissionTexts.ApiEditOptions.map((value) => ({
    value,
    label: `Edit ${PermissionTexts.ApiIntegrationAccessLabels[value]}`,
    requiredRights: [['full', `integrations:api:${apiScopes[value]}`]],
  })),
  viewRight: ['view', 'integrations:api'],
  resultingAction: PermissionActions.resultingBasicActionForApi,
  noAccessValues: ['none'],
  managingValues: [],
};

const accountScopes = { refill: 'minutes', editSubscription: 'subscription' } as const;
export const accountArea: OptionArea<AccountAccess> = {
  options: PermissionTexts.AccountEditOptions.map((value) => ({
    value,
    label: PermissionTexts.AccountOptionLabels[value],
    requiredRights: [['full', `account:${accountScopes[value]}`]],
  })),
  viewRight: ['view', 'account'],
  resultingAction: PermissionActions.resultingBasicActionForAccount,
  noAccessValues: [],
  managingValues: ['view'],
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
    requiredRights: operationRights[value],
  })),
  viewRight: ['view', 'user'],
  resultingAction: PermissionActions.resultingBasicActionForUsers,
  noAccessValues: [],
  managingValues: [],
};

/**
 * The rights that the signed-in user must have to let a role edit, invite or delete administrators.
 */
export const adminRights: Readonly<Partial<Record<UserOperation, Right>>> = {
  edit: ['edit', 'user:admin:profile'],
  invite: ['create', 'user:admin'],
  delete: ['delete', 'user:admin'],
};

export type AreaChoice<Value extends string> = {
  action: BasicAccess;
  /** The checked options. They stay checked while "Only view" or "No access" is selected. */
  checkedValues: ReadonlySet<Value>;
};

/** Converts the role's saved values to a choice in the editor. */
export function toChoice<Value extends string>(
  { options, resultingAction }: OptionArea<Value>,
  savedValues: readonly Value[],
): AreaChoice<Value> {
  const optionValues = options.map(({ value }) => value);
  const checkedValues = optionValues.filter((value) => savedValues.includes(value));
  return { action: resultingAction(savedValues), checkedValues: new Set(checkedValues) };
}

/** Converts the user's choice to the values that are saved with the role. */
export function toSavedValues<Value extends string>(
  { options, noAccessValues, managingValues }: OptionArea<Value>,
  { action, checkedValues }: AreaChoice<Value>,
): Value[] {
  if (action === 'none') return [...noAccessValues];
  if (action === 'view') return ['view' as Value];
  const optionValues = options.map(({ value }) => value);
  return [...managingValues, ...optionValues.filter((value) => checkedValues.has(value))];
}

/**
 * Selects an action. If no option is checked yet, selecting "View & manage" checks all options that
 * the signed-in user may grant.
 */
export function chooseAction<Value extends string>(
  { options }: OptionArea<Value>,
  { checkedValues }: AreaChoice<Value>,
  action: BasicAccess,
  mayGrant: MayGrant,
): AreaChoice<Value> {
  const needsCheckedOptions = action === 'edit' && checkedValues.size === 0;
  if (!needsCheckedOptions) return { action, checkedValues };
  const grantableOptions = options.filter(({ requiredRights }) => mayGrant(...requiredRights));
  return { action, checkedValues: new Set(grantableOptions.map(({ value }) => value)) };
}

/**
 * Checks or unchecks an option. When the user unchecks the last option, "View & manage" becomes
 * "Only view".
 */
export function toggleOption<Value extends string>(
  { options }: OptionArea<Value>,
  { action, checkedValues }: AreaChoice<Value>,
  toggledValue: Value,
  mayGrant: MayGrant,
): AreaChoice<Value> {
  const option = options.find(({ value }) => value === toggledValue);
  if (!option || !mayGrant(...option.requiredRights)) {
    throw new Error(`Option not allowed ${toggledValue}`);
  }
  const newValues = new Set(checkedValues);
  if (newValues.has(toggledValue)) newValues.delete(toggledValue);
  else newValues.add(toggledValue);
  const isNothingLeftToManage = action === 'edit' && newValues.size === 0;
  return { action: isNothingLeftToManage ? 'view' : action, checkedValues: newValues };
}
