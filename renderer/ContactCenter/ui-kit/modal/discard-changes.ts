import { inject } from '@angular/core';
import { type BehaviorSubject, filter, type Observable, switchMap, take } from 'rxjs';
import { type ModalProperties, ModalService } from './modal.service';

export const discardChangesQuestion: ModalProperties = {
  title: 'Discarding changes',
  description: 'You have unsaved changes.\nAre you sure you want to discard them?',
  confirmText: 'Yes, discard',
  cancelText: 'Cancel',
};

/** What a route guard needs to know about the state of an editor. */
export type EditorProgress = {
  /** True while the editor has unsaved changes. */
  readonly formDirty$: BehaviorSubject<boolean>;
  /** True from the click on "Save" until the backend has answered. */
  readonly saving$: Observable<boolean>;
};

/**
 * Tells a route guard whether the user may leave an editor. Waits until the editor has finished
 * saving. If there are still unsaved changes, asks the user whether to discard them.
 */
export function mayDiscardChanges({ formDirty$, saving$ }: EditorProgress): Observable<boolean> {
  const modalService = inject(ModalService);
  const confirmDiscard = async () => {
    const hasUnsavedChanges = formDirty$.value;
    if (!hasUnsavedChanges) return true;
    const isConfirmed = await modalService.ask(discardChangesQuestion);
    // Keeps the guard from asking again when a redirect runs it a second time.
    if (isConfirmed) formDirty$.next(false);
    return isConfirmed;
  };
  return saving$.pipe(
    filter((isSaving) => !isSaving),
    take(1),
    switchMap(confirmDiscard),
  );
}
