import type { RecordListColumnMatch } from '@data/record-lists/record-list.model';

/**
 * Marks the file that was picked for "Replace". Other files add to the chosen list, also if they are
 * picked or dropped after "Replace" was chosen.
 */
export type Replacement = { readonly listId: string };

export type ChosenFile = { file: File; replacement?: Replacement };

export type RecordListUploadRequest = ChosenFile & { matches: readonly RecordListColumnMatch[] };
