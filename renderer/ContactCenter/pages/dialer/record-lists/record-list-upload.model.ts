import type { RecordListColumnMatch } from '@data/record-lists/record-list.model';

/**
 * Identifies a click on "Replace". Only the file that the user chooses after this click replaces
 * the list. Other files, for example dropped ones, are added to it.
 */
export type Replacement = { readonly listId: string };

export type ChosenFile = { file: File; replacement?: Replacement };

export type RecordListUploadRequest = ChosenFile & { matches: readonly RecordListColumnMatch[] };
