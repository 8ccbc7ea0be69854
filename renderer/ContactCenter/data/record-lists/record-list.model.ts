import type { IsoText } from '@core/utils/iso-text.model';
import {
  createListFile,
  type ListFile,
  type ListImportRules,
  type ListUploadResult,
} from '../list-files/list-import.model';

/** The id of a list that does not exist yet. */
export const NEW_LIST_ID = '';
export const recordListUploadUnloadKey = 'record-list-upload';
export const recordListFileExtensions: readonly string[] = ['csv'];
export const recordListMimeTypes: readonly string[] = ['text/csv'];
/** The maximum file size, in units of 2^20 bytes. */
export const MAX_SIZE_MB = 100;
/** The maximum number of clients on a campaign's record list. */
export const MAX_TOTAL_CSV_RECORDS = 50_000;

/** A list of clients whom a campaign calls. */
export type RecordList = {
  id: string;
  name: string;
  created: IsoText;
  createdBy: string;
  /** The number of clients who can be called. */
  validLines: number;
  areaCodeCounts?: Record<string, number>;
};

/** The ids of the campaigns that use a list, by list id. */
export type RecordListUsage = Record<string, string[]>;

export const recordListPhoneColumns = [
  'Phone1',
  'Phone2',
  'Phone3',
  'Phone4',
  'Phone5',
  'Phone6',
  'Phone7',
  'Phone8',
  'Phone9',
  'Phone10',
] as const;

/** What a column of the file contains. The client's notes combine all "Comment" columns. */
export type RecordListColumnCode =
  'FirstName' | 'MiddleName' | 'LastName' | 'Comment' | (typeof recordListPhoneColumns)[number];

export type RecordListColumnMetadata = {
  /** The first column has the index 0. */
  clientColumnIndex: number;
  clientColumnName: string;
  clientColumnExample: string;
  /** The column type that the backend proposes. */
  mapToColumnCode?: RecordListColumnCode;
};

export type RecordListColumnMatch = { columnIndex: number; columnCode: RecordListColumnCode };

export type RecordListUploadResult = ListUploadResult;

/** Without a byte order mark, spreadsheet programs misread names with letters such as "é". */
const BYTE_ORDER_MARK = '\uFEFF';

export const createRecordListFile = (text: string): ListFile =>
  createListFile(text.startsWith(BYTE_ORDER_MARK) ? text : BYTE_ORDER_MARK + text);

export const recordListImportRules: ListImportRules = {
  errorFileName: 'record_list_error.csv',
  createFile: createRecordListFile,
  noLinesCode: 'RecordListNoLines',
  readRejected: ({ detail }) => detail,
  readLimits: ({ errorCode, linesLimit, listsLimit }, operation) => {
    if (operation !== 'create' || errorCode === 'RecordListLinesLimitExceeded') {
      return { outOfLinesLimit: { linesLimit } };
    }
    return errorCode === 'RecordListsCountLimitReached' ? { outOfListsLimit: { listsLimit } } : {};
  },
};

export function mapColumnMatches(
  matches: readonly RecordListColumnMatch[],
): Record<'dataindexes' | 'commentindexes', string> {
  const comments = matches.filter(({ columnCode }) => columnCode === 'Comment');
  const data = matches.filter(({ columnCode }) => columnCode !== 'Comment');
  return {
    dataindexes: data.map(({ columnCode, columnIndex }) => `${columnCode}:${columnIndex}`).join(),
    commentindexes: comments.map(({ columnIndex }) => columnIndex).join(),
  };
}

export function filterRecordListsByName(
  lists: readonly RecordList[],
  text?: string,
): readonly RecordList[] {
  const searchText = text?.trim().toLowerCase();
  return searchText ? lists.filter(({ name }) => name.toLowerCase().includes(searchText)) : lists;
}
