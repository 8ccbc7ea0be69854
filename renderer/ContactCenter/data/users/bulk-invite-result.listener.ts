/*
 * Watches the store for the result of a bulk invitation and shows it in a toast that doesn't close
 * by itself. Closing the toast or downloading the report sets the stored result back to null, so a
 * result that was dealt with doesn't remain in the store.
 */
import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { FileLoader } from '@core/utils/file-loader.service';
import { filterDefined } from '@core/utils/stream-operators.model';
import type { BulkInviteResult } from './bulk-invite.model';
import { UsersQuery } from './users.query';
import { UsersStore } from './users.store';

/** Shows the result of a bulk invitation, even if the user has since opened another page. */
@Service()
export class BulkInviteResultListener {
  private readonly usersQuery = inject(UsersQuery);
  private readonly usersStore = inject(UsersStore);
  private readonly toastNotificationsService = inject(ToastNotificationsService);
  private readonly fileLoader = inject(FileLoader);
  private readonly destroyRef = inject(DestroyRef);

  /**
   * Call this once, because each call adds a subscription and so another toast for the same
   * result.
   */
  init(): void {
    this.usersQuery
      .select('bulkInviteResult')
      .pipe(filterDefined(), takeUntilDestroyed(this.destroyRef))
      .subscribe((result) => this.showResult(result));
  }

  private showResult({ type, message, file }: BulkInviteResult): void {
    // If there is no message, `UsersService` has already shown the error.
    const isAlreadyShown = !message;
    if (isAlreadyShown) return;
    const clear = () => this.usersStore.update({ bulkInviteResult: null });
    const download = () => {
      // The download isn't awaited. Clearing the store can't affect it, because `file` is held by
      // this closure.
      if (file) void this.fileLoader.download(file);
      clear();
    };
    // Without a file, `action` is undefined, for example when another bulk invitation is still in
    // progress.
    this.toastNotificationsService.open(message, type, {
      preventAutoclose: true,
      closed: clear,
      action: file && { label: 'Download CSV', handler: download },
    });
  }
}
