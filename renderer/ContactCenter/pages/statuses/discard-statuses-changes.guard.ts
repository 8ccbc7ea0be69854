/*
 * Allows navigation at once if nothing has changed, and otherwise lets the user's answer decide.
 */
import { inject } from '@angular/core';
import type { CanDeactivateFn } from '@angular/router';
import { switchMap, take, type Observable } from 'rxjs';
import { WindowUnloadController } from '@core/platform/window-unload.controller';
import { ModalService } from '@ui-kit/modal/modal.service';
import { discardStatusesChangesTexts, statusEditorUnloadKey } from './discard-question';

/** Asks before the user leaves the statuses editor with unsaved changes. */
export const discardStatusesChangesGuard: CanDeactivateFn<{
  hasChanges$: Observable<boolean>;
}> = ({ hasChanges$ }) => {
  const modalService = inject(ModalService);
  const windowUnloadController = inject(WindowUnloadController);
  // One value is enough. Without `take(1)`, a later emission would make `switchMap` drop the open
  // question and start over.
  return hasChanges$.pipe(
    take(1),
    switchMap(async (isChanged) => {
      if (!isChanged) return true;
      if (!(await modalService.ask(discardStatusesChangesTexts))) return false;
      // Runs only after the user agrees to discard. After a refusal, the unload warning must stay.
      windowUnloadController.updateBeforeUnloadValue(statusEditorUnloadKey, false);
      return true;
    }),
  );
};
