import { inject } from '@angular/core';
import type { CanDeactivateFn } from '@angular/router';
import { map, of, switchMap, take, type Observable } from 'rxjs';
import { WindowUnloadController } from '@core/platform/window-unload.controller';
import { ModalService } from '@ui-kit/modal/modal.service';

/** Asks before the user leaves the statuses editor with changes that are not saved. */
export const discardStatusesChangesGuard: CanDeactivateFn<{
  isDraftChanged$: Observable<boolean>;
}> = ({ isDraftChanged$ }) => {
  const modalService = inject(ModalService);
  const windowUnloadController = inject(WindowUnloadController);
  return isDraftChanged$.pipe(
    take(1),
    switchMap((isChanged) => {
      if (!isChanged) return of(true);
      const answer$ = modalService.showModal(true, {
        title: 'Discarding changes',
        description:
          'All unsaved changes will be lost and reset to the current settings.\n Are you sure you want to proceed?',
        confirmText: 'Yes, discard changes',
        cancelText: 'No, go back to edit',
      });
      return answer$.pipe(
        take(1),
        map((answer) => {
          if (answer !== 'confirmed') return false;
          windowUnloadController.updateBeforeUnloadValue('status-editor', false);
          return true;
        }),
      );
    }),
  );
};
