import { HttpErrorResponse } from '@angular/common/http';
import { DestroyRef, inject, type Provider, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { FileLoader } from '@core/utils/file-loader.service';
import { HttpLocalPresenceApiService, LocalPresenceApiService } from './local-presence-api.service';
import type { LocalPresenceScore } from './local-presence.model';
import { LocalPresenceStore } from './local-presence.store';

/** Calculates how well business numbers cover a record list, and saves reports of it. */
@Service({ autoProvided: false })
export class LocalPresenceService {
  private readonly fileLoader = inject(FileLoader);
  private readonly localPresenceApiService = inject(LocalPresenceApiService);
  private readonly localPresenceStore = inject(LocalPresenceStore);
  private readonly toastNotificationsService = inject(ToastNotificationsService);
  /** Only the answer to the latest calculation counts. */
  private latestCalculation = 0;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.invalidate());
  }

  /**
   * Returns null if the list doesn't exist any more, or if the result is no longer wanted when it
   * comes. Throws a failure it has shown.
   */
  async calculateLocalPresence(
    listId: string,
    businessNumbers: readonly string[],
  ): Promise<LocalPresenceScore | null> {
    const calculation = ++this.latestCalculation;
    const isOvertaken = () => calculation !== this.latestCalculation;
    this.localPresenceStore.setLoading(true, true);
    try {
      const score = await this.localPresenceApiService.calculateLocalPresence(
        listId,
        businessNumbers,
      );
      if (isOvertaken()) return null;
      this.localPresenceStore.update(score, true);
      return score;
    } catch (error) {
      if (isOvertaken()) return null;
      this.localPresenceStore.setLoading(false, false);
      // Running and paused campaigns keep a list that was deleted.
      if (error instanceof HttpErrorResponse && error.status === 404) return null;
      throw this.report('[LocalPresenceService.calculateLocalPresence]:', error);
    }
  }

  /** Saves the area codes that the numbers don't cover. Throws a failure it has shown. */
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

  /** There is nothing to calculate any more. */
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

/** Every page that shows coverage has a score of its own. */
export const localPresenceProviders: Provider[] = [
  { provide: LocalPresenceApiService, useClass: HttpLocalPresenceApiService },
  LocalPresenceService,
  LocalPresenceStore,
];
