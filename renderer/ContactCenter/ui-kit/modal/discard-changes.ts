import { inject } from '@angular/core';
import { type BehaviorSubject, defer, type Observable } from 'rxjs';
import { type ModalProperties, ModalService } from './modal.service';

export const discardChangesQuestion: ModalProperties = {
  title: 'Discarding changes',
  description: 'You have unsaved changes.\nAre you sure you want to discard them?',
  confirmText: 'Yes, discard',
  cancelText: 'Cancel',
};

/**
 * For guards: whether the user may leave an editor. Asks when it holds changes, which are forgotten
 * after a yes, so that a redirect does not ask once more.
 */
export function mayDiscardChanges(formDirty$: BehaviorSubject<boolean>): Observable<boolean> {
  const modalService = inject(ModalService);
  return defer(async () => {
    if (!formDirty$.value) return true;
    const isConfirmed = await modalService.ask(discardChangesQuestion);
    if (isConfirmed) formDirty$.next(false);
    return isConfirmed;
  });
}
