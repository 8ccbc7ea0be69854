/** The result codes of write operations. */
export const OperationStatusCode = {
  CREATED: 'crd',
  UPDATED: 'upd',
  /** Some of the changes have failed. `errors` lists them. */
  PARTIAL_UPDATE: 'pupd',
  DELETED: 'del',
  NO_CHANGES: 'nochanges',
  CREATE_FAILED: 'fcrd',
  UPDATE_FAILED: 'fupd',
  DELETE_FAILED: 'fdel',
  EMAIL_OCCUPIED: 'fucr',
  LOGIN_OCCUPIED: 'flog',
  WRONG_PHONE_FORMAT: 'fphone',
  LOGIN_NOT_SET: 'nulllog',
  WORNG_PHONE_ORDER_STATUS: 'wrongpos',
} as const;
export type OperationStatusCode = (typeof OperationStatusCode)[keyof typeof OperationStatusCode];

export type ApiErrorCode =
  | 'CustomRolesLimitExceeded'
  | 'OperationInvalid'
  | 'RoleNameRequired'
  | 'RoleNameInvalid'
  | 'UserIdRequired'
  | 'UserLimitExceeded'
  | 'RoleNotFound'
  | 'ProhibitedByResellerPolicy'
  | 'UserNotFound'
  | 'AccessDenied'
  | 'DefaultRoleEditionProhibited'
  | 'AddressProviderError'
  | 'ExtensionOccupied'
  | 'LoginOccupied'
  | 'AddressHouseNumberInvalid'
  | 'AddressStreetNameInvalid'
  | 'AddressCityInvalid'
  | 'AddressStateCodeInvalid'
  | 'AddressZipInvalid'
  | 'PhoneOccupied'
  | 'PhoneIsBusinessNumber'
  | 'InternationalPhoneNotAllowed';

export type OperationError = {
  error_code: ApiErrorCode;
  message: string;
  /** The value that the backend has refused. */
  attempted_value?: string;
};

/** The response body of write operations and of some failed requests. */
export type OperationAnswer<Data = unknown> = {
  status: OperationStatusCode;
  /** A message for the user. */
  message?: string;
  errors?: OperationError[];
  data?: Data;
};

/** The response body of failed requests that don't return an `OperationAnswer`. */
export type ExceptionMessage = { message: string; details: string };

const successCodes: readonly string[] = [
  OperationStatusCode.CREATED,
  OperationStatusCode.UPDATED,
  OperationStatusCode.DELETED,
];

export const isSuccess = (code: string): boolean => successCodes.includes(code);

export const isPartialUpdate = (code: string): boolean =>
  code === OperationStatusCode.PARTIAL_UPDATE;

export const isNoChanges = (code: string): boolean => code === OperationStatusCode.NO_CHANGES;

export const isNotFail = (code: string): boolean =>
  isSuccess(code) || isPartialUpdate(code) || isNoChanges(code);

const has = (value: unknown, ...members: string[]): boolean =>
  typeof value === 'object' &&
  value !== null &&
  members.every((member) => Object.hasOwn(value, member));

export const isObjectOperationStatus = (value: unknown): value is OperationAnswer =>
  has(value, 'status');

export const isObjectOperationStatusWithData = (
  value: unknown,
): value is OperationAnswer & Required<Pick<OperationAnswer, 'errors'>> =>
  has(value, 'status', 'errors');

/**
 * Returns whether the response body contains an error with this code. `body` can be an
 * `OperationAnswer` or the body of a failed response.
 */
export const hasErrorCode = (body: unknown, code: ApiErrorCode): boolean =>
  isObjectOperationStatusWithData(body) &&
  Array.isArray(body.errors) &&
  body.errors.some(({ error_code }) => error_code === code);

export const isExceptionMessage = (value: unknown): value is ExceptionMessage =>
  has(value, 'message', 'details');
