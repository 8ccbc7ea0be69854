import type { RecordListColumnMatch } from '@data/record-lists/record-list.model';

/**
 * Marks a file that the user has chosen with "Replace". Files without this mark are added to the
 * selected list, even if "Replace" is pending.
 */
export type Replacement = { readonly listId: string };

export type ChosenFile = { file: File; replacement?: Replacement };

export type RecordListUploadRequest = ChosenFile & { matches: readonly RecordListColumnMatch[] };
