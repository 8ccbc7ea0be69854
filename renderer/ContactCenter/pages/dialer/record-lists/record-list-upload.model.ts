import type { RecordListColumnMatch } from '@data/record-lists/record-list.model';

/**
 * Created by each click on "Replace". The next file that the user chooses in the file dialog
 * replaces the list. Dropped files are added to the list instead.
 */
export type Replacement = { readonly listId: string };

export type ChosenFile = { file: File; replacement?: Replacement };

export type RecordListUploadRequest = ChosenFile & { matches: readonly RecordListColumnMatch[] };
