import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import type { Campaign } from '@data/campaigns/campaign.model';
import { CampaignsQuery } from '@data/campaigns/campaigns.query';
import { CampaignsService } from '@data/campaigns/campaigns.service';
import { DispositionsQuery } from '@data/dispositions/dispositions.query';
import { DispositionsService } from '@data/dispositions/dispositions.service';
import { filter, merge, skip } from 'rxjs';
import { hasFailedImport, readErrorText } from './campaign-errors.model';

/** Shows a toast for each error that concerns campaigns or dispositions. */
@Service()
export class CampaignToastsService {
  private readonly campaignsQuery = inject(CampaignsQuery);
  private readonly dispositionsQuery = inject(DispositionsQuery);
  private readonly toastNotificationsService = inject(ToastNotificationsService);
  /**
   * The ids of campaigns whose failed import has already been reported to the user. An id is
   * removed from this set once the campaign no longer has the error.
   */
  private reportedIds: ReadonlySet<string> = new Set();

  constructor() {
    // Errors caused by the user's own actions are shown on every page, even outside the dialer.
    inject(CampaignsService)
      .failures$.pipe(takeUntilDestroyed())
      .subscribe((error) =>
        this.showError(error, "We couldn't find this campaign. It may have been deleted."),
      );
    inject(DispositionsService)
      .failures$.pipe(takeUntilDestroyed())
      .subscribe((error) => this.showError(error));
  }

  /**
   * Shows errors that weren't caused by the user's own actions, until the page is destroyed. Call
   * this in the constructor of a dialer page.
   */
  showBackgroundErrors(destroyRef = inject(DestroyRef)): void {
    // The first emission is the current error, which the previous page has already shown.
    const skipShownError = skip(1);
    const newCampaignError$ = this.campaignsQuery.selectError().pipe(skipShownError);
    const newDispositionError$ = this.dispositionsQuery.selectError().pipe(skipShownError);
    // Until the first load succeeds, the page itself shows that the campaigns can't be loaded.
    const doesPageShowError = () => this.campaignsQuery.getValue().firstLoad !== 'done';
    merge(newCampaignError$, newDispositionError$)
      .pipe(
        filter((error) => !!error && !doesPageShowError()),
        takeUntilDestroyed(destroyRef),
      )
      .subscribe((error) => this.showError(error));
    this.campaignsQuery
      .selectAll({ filterBy: hasFailedImport })
      .pipe(takeUntilDestroyed(destroyRef))
      .subscribe((campaigns) => this.reportFailedImports(campaigns));
  }

  private showError(error: unknown, notFoundText?: string): void {
    const text = readErrorText(error, notFoundText);
    if (text) this.toastNotificationsService.openError(text);
    else this.toastNotificationsService.openDefaultError();
  }

  private reportFailedImports(campaigns: readonly Campaign[]): void {
    for (const { id, name } of campaigns) {
      if (this.reportedIds.has(id)) continue;
      this.toastNotificationsService.openError(
        `Something went wrong during the campaign preparation for ${name}. Please try restarting the campaign`,
        { preventAutoclose: true },
      );
    }
    this.reportedIds = new Set(campaigns.map(({ id }) => id));
  }
}
