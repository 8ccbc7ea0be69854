import { inject } from '@angular/core';
import { type BehaviorSubject, defer, filter, type Observable, switchMap, take } from 'rxjs';
import { type ModalProperties, ModalService } from './modal.service';

export const discardChangesQuestion: ModalProperties = {
  title: 'Discarding changes',
  description: 'You have unsaved changes.\nAre you sure you want to discard them?',
  confirmText: 'Yes, discard',
  cancelText: 'Cancel',
};

/** What an editor tells the guard of its route. */
export type EditorProgress = {
  /** True while the editor holds changes that are not saved. */
  readonly formDirty$: BehaviorSubject<boolean>;
  /** True from the click on "Save" until the service has answered. */
  readonly saving$: Observable<boolean>;
};

/**
 * For guards: whether the user may leave an editor. Waits for the answer to a save, since only then
 * it is known whether there are changes to lose. Asks about those, and forgets them after a yes, so
 * that a redirect does not ask once more.
 */
export function mayDiscardChanges({ formDirty$, saving$ }: EditorProgress): Observable<boolean> {
  const modalService = inject(ModalService);
  const mayLeave$ = defer(async () => {
    if (!formDirty$.value) return true;
    const isConfirmed = await modalService.ask(discardChangesQuestion);
    if (isConfirmed) formDirty$.next(false);
    return isConfirmed;
  });
  return saving$.pipe(
    filter((isSaving) => !isSaving),
    take(1),
    switchMap(() => mayLeave$),
  );
}
