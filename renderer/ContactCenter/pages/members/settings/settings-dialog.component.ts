/*
 * Shows a console page in an iframe inside a dialog and controls when that dialog may close.
 * Messages received through `PostMessageReceiverService` go to `handleMessage`, which shows
 * notifications, records whether there are unsaved changes and passes on the Escape key. The close
 * button, a click on the backdrop and Escape all lead to `close`, which asks for confirmation
 * while `isDirty` is true. `openSettingsDialog` has to switch off the built-in closing for this to
 * work.
 */
import { Component, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MAT_DIALOG_DATA, MatDialog, MatDialogRef } from '@angular/material/dialog';
import { WINDOW, WINDOW_CONFIG } from '@core/platform/window';
import type { PostMessage } from '@core/post-message/post-message.model';
import { PostMessageReceiverService } from '@core/post-message/post-message-receiver.service';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { SingleRun } from '@core/utils/task-queues.model';
import { ChevronComponent } from '@ui-kit/buttons/chevron.component';
import { ConsoleFrameDirective } from '@ui-kit/directives/console-frame.directive';
import { InlineLoaderMediumComponent } from '@ui-kit/loaders/inline-loader.component';
import { openConfirmation } from '@ui-kit/modal/confirmation-modal.component';
import { discardChangesQuestion } from '@ui-kit/modal/discard-changes';
import { SafePipe } from '@ui-kit/pipes/safe.pipe';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { firstValueFrom } from 'rxjs';

/** `userId` is the member's numeric id. */
export type SettingsDialogData = { userId: number };

/** Shows a member's additional settings, which are a page of the web console in an iframe. */
@Component({
  selector: 'app-settings-dialog',
  imports: [
    ChevronComponent,
    ConsoleFrameDirective,
    InlineLoaderMediumComponent,
    SafePipe,
    TooltipDirective,
  ],
  template: `
    <button
      app-chevron
      type="button"
      class="close"
      icon="close"
      aria-label="Close"
      appTooltip="Close"
      (click)="close()"
    ></button>
    @if (address) {
      <iframe
        appConsoleFrame
        title="Settings"
        [class.loading]="isLoading()"
        [src]="address | safe: 'resourceUrl'"
        (load)="isLoading.set(false)"
      ></iframe>
    }
    @if (isLoading()) {
      <app-inline-loader-m variant="accent" />
    }
  `,
  styleUrl: './settings-dialog.component.scss',
})
export class SettingsDialogComponent {
  private readonly dialog = inject(MatDialog);
  private readonly dialogRef = inject(MatDialogRef);
  private readonly toastNotificationsService = inject(ToastNotificationsService);

  /**
   * Null for an unusable id. The template then leaves out the iframe, and the constructor shows an
   * error.
   */
  protected readonly address = createSettingsAddress(
    inject(WINDOW_CONFIG).webuiBaseUrl,
    inject<SettingsDialogData>(MAT_DIALOG_DATA).userId,
  );
  protected readonly isLoading = signal(true);
  /** Whether the iframe has unsaved changes. True until the iframe first reports its state. */
  private isDirty = true;
  /**
   * One instance serves the whole dialog, because several events can ask to close it while a
   * confirmation is still open.
   */
  private readonly closing = new SingleRun();

  /**
   * The subscriptions are made here because `inject` and `takeUntilDestroyed` without an argument
   * need an injection context. They end when the component is destroyed.
   */
  constructor() {
    if (!this.address) this.toastNotificationsService.openDefaultError();
    const postMessageReceiverService = inject(PostMessageReceiverService);
    postMessageReceiverService.initPostmessageSync(inject(WINDOW));
    postMessageReceiverService.subject$
      .pipe(takeUntilDestroyed())
      .subscribe((message) => this.handleMessage(message));
    // With `disableClose`, Material doesn't close the dialog on a backdrop click or Escape but
    // still emits both events. These subscriptions turn them into a checked close.
    this.dialogRef
      .backdropClick()
      .pipe(takeUntilDestroyed())
      .subscribe(() => void this.close());
    // Sees only keys pressed in the dialog's own document. For keys pressed inside the iframe, the
    // `keydown-escape` message does the same job.
    this.dialogRef
      .keydownEvents()
      .pipe(takeUntilDestroyed())
      .subscribe(({ key }) => key === 'Escape' && void this.close());
  }

  protected async close(): Promise<void> {
    await this.closing.run(async () => {
      // Without unsaved changes, the question is skipped and the dialog closes at once. Otherwise
      // the first answer decides, and a refusal leaves the dialog open with its state unchanged.
      const mayClose =
        !this.isDirty ||
        (await firstValueFrom(openConfirmation(this.dialog, discardChangesQuestion)));
      if (mayClose) this.dialogRef.close();
    });
  }

  private handleMessage({ event, data }: PostMessage): void {
    if (event === 'notification') {
      this.toastNotificationsService.open(data.message, data.notificationKind);
    }
    // The iframe can report in both directions, so after `dirty: false` the dialog closes without
    // a question until a later message says otherwise.
    if (event === 'form-dirty') this.isDirty = data.dirty;
    if (event === 'keydown-escape') void this.close();
  }
}

/** Returns null if the id isn't an integer, so that no other text ends up in the URL. */
function createSettingsAddress(webuiBaseUrl: string, userId: number): string | null {
  // The check runs on the actual value, whatever its declared type. The number 42 gives an address
  // ending in `UserId=42`, while the string "42", 1.5 and NaN give null.
  return Number.isSafeInteger(userId)
    ? `${webuiBaseUrl}/Profile?modalView=true&UserId=${userId}`
    : null;
}

export function openSettingsDialog(dialog: MatDialog, data: SettingsDialogData): void {
  // `disableClose` must stay true, because otherwise a backdrop click or Escape would close the
  // dialog without the question about unsaved changes.
  dialog.open<SettingsDialogComponent, SettingsDialogData>(SettingsDialogComponent, {
    data,
    width: '80vw',
    maxWidth: '80vw',
    height: '90vh',
    maxHeight: '90vh',
    disableClose: true,
    ariaLabel: 'Settings',
  });
}
