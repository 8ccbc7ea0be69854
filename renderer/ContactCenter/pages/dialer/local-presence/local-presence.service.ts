import { HttpErrorResponse } from '@angular/common/http';
import { DestroyRef, inject, type Provider, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { FileLoader } from '@core/utils/file-loader.service';
import { HttpLocalPresenceApiService, LocalPresenceApiService } from './local-presence-api.service';
import type { LocalPresenceScore } from './local-presence.model';
import { LocalPresenceStore } from './local-presence.store';

/** Calculates how well business numbers cover a record list, and downloads reports about it. */
@Service({ autoProvided: false })
export class LocalPresenceService {
  private readonly fileLoader = inject(FileLoader);
  private readonly localPresenceApiService = inject(LocalPresenceApiService);
  private readonly localPresenceStore = inject(LocalPresenceStore);
  private readonly toastNotificationsService = inject(ToastNotificationsService);
  /** Identifies the latest calculation, so that responses to earlier ones can be ignored. */
  private latestCalculation = 0;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.invalidate());
  }

  /**
   * Returns null if the list was deleted, or if a newer calculation has started in the meantime.
   * Shows other errors to the user before throwing them.
   */
  async calculateLocalPresence(
    listId: string,
    businessNumbers: readonly string[],
  ): Promise<LocalPresenceScore | null> {
    this.latestCalculation += 1;
    const thisCalculation = this.latestCalculation;
    const isObsolete = () => thisCalculation !== this.latestCalculation;
    this.localPresenceStore.startLoading();
    try {
      const score = await this.localPresenceApiService.calculateLocalPresence(
        listId,
        businessNumbers,
      );
      if (isObsolete()) return null;
      const isUpToDate = true;
      this.localPresenceStore.update(score, isUpToDate);
      return score;
    } catch (error) {
      if (isObsolete()) return null;
      this.localPresenceStore.invalidate();
      // A running or paused campaign may refer to a deleted list, so status 404 isn't an error.
      if (error instanceof HttpErrorResponse && error.status === 404) return null;
      throw this.report('[LocalPresenceService.calculateLocalPresence]:', error);
    }
  }

  /**
   * Downloads a file with the area codes that the phone numbers don't cover. Shows errors to the
   * user before throwing them.
   */
  async reportLocalPresence(
    listId: string,
    businessNumbers: readonly string[],
    campaignName: string,
  ): Promise<void> {
    try {
      const report = await this.localPresenceApiService.reportLocalPresence(
        listId,
        businessNumbers,
        campaignName,
      );
      if (report) this.fileLoader.downloadBlob(report.blob, report);
    } catch (error) {
      throw this.report('[LocalPresenceService.reportLocalPresence]:', error);
    }
  }

  /** Marks the score as outdated, and ignores the response to any calculation in flight. */
  invalidate(): void {
    this.latestCalculation += 1;
    this.localPresenceStore.invalidate();
  }

  private report(logTag: string, error: unknown): unknown {
    console.error(logTag, toLoggedError(error));
    this.toastNotificationsService.openDefaultError();
    return error;
  }
}

/**
 * Each page that shows how well numbers cover a record list must provide these services itself.
 * Otherwise, it would show the result from another page.
 */
export const localPresenceProviders: Provider[] = [
  { provide: LocalPresenceApiService, useClass: HttpLocalPresenceApiService },
  LocalPresenceService,
  LocalPresenceStore,
];
