import type { RecordListColumnMatch } from '@data/record-lists/record-list.model';

/**
 * Represents one click on "Replace" in the menu of a record list. The file that the user then
 * chooses in the file dialog replaces the list. Dropped files are added to the list instead.
 */
export type Replacement = { readonly listId: string };

export type ChosenFile = { file: File; replacement?: Replacement };

export type RecordListUploadRequest = ChosenFile & { matches: readonly RecordListColumnMatch[] };
