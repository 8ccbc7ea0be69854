/*
 * Opens the password dialogs as centered overlays, either for the user's own password or for that
 * of a given member.
 */
import { inject, Injector, Service } from '@angular/core';
import { ChangePasswordModalComponent } from './change-password-modal.component';
import { openCenteredOverlay } from './open-centered-overlay';
import { ReplacePasswordModalComponent } from './replace-password-modal.component';

@Service()
export class ChangePasswordController {
  private readonly injector = inject(Injector);

  /** Opens the dialog for the user's own password. */
  showModal(): void {
    openCenteredOverlay(this.injector, ChangePasswordModalComponent);
  }

  showReplacePasswordModal(userGuid: string): void {
    // The key must match the name of the dialog's input. `openCenteredOverlay` accepts any names,
    // so the compiler won't notice a mismatch.
    openCenteredOverlay(this.injector, ReplacePasswordModalComponent, { userGuid });
  }
}
