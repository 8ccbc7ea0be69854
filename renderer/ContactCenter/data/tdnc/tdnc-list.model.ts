import {
  createListFile,
  type ListImportRules,
  type ListUploadResult,
} from '../list-files/list-import.model';

export const TDNC_ACCEPTED_FILE_EXT: readonly string[] = ['csv'];
export const TDNC_ACCEPTED_MIME_TYPES: readonly string[] = ['text/csv'];
export const TDNC_UPLOAD_UNLOAD_KEY = 'tdnc-upload';

/** The HTTP error statuses for adding a number to a campaign's do-not-call list. */
export const TdncErrorStatus = { BadRequest: 400, Limit: 403 } as const;

/** A list of numbers that none of the tenant's campaigns may call. */
export type TdncList = {
  id: string;
  /** The number of phone numbers in the list. */
  validLines: number;
};

export type TdncUploadResult = ListUploadResult;

export const tdncImportRules: ListImportRules = {
  errorFileName: 'tdnc_error.csv',
  createFile: createListFile,
  noLinesCode: 'TenantDNCListNoLines',
  readRejected: ({ text, detail }) => text ?? detail,
  readLimits: ({ linesLimit }) => ({ importAttempt: { limitAmount: linesLimit } }),
};

export function tdncLimitReachedMessage(number: string): string {
  return `The DNC list has reached its number limit. The phone number ${number} has not been added to the list`;
}

export function tdncNotAddedMessage(number: string): string {
  return `The phone number ${number} couldn't be added to the DNC list. Ask your administrator to add it.`;
}
