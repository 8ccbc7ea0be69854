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

/** Tells each failure of campaigns and dispositions once. */
@Service()
export class CampaignToastsService {
  private readonly campaignsQuery = inject(CampaignsQuery);
  private readonly dispositionsQuery = inject(DispositionsQuery);
  private readonly toastNotificationsService = inject(ToastNotificationsService);
  /** The campaigns whose failed preparation has been told. They leave when it is over. */
  private toldIds: ReadonlySet<string> = new Set();

  constructor() {
    // What the user has ordered is told on every page, also after the dialer was left.
    inject(CampaignsService)
      .failures$.pipe(takeUntilDestroyed())
      .subscribe((error) =>
        this.tellError(error, "We couldn't find this campaign. It may have been deleted."),
      );
    inject(DispositionsService)
      .failures$.pipe(takeUntilDestroyed())
      .subscribe((error) => this.tellError(error));
  }

  /**
   * Tells what goes wrong by itself, while the page is open. To be called in the constructor of a
   * page of the dialer.
   */
  follow(destroyRef = inject(DestroyRef)): void {
    const errors = [this.campaignsQuery, this.dispositionsQuery].map(
      (query) => query.selectError().pipe(skip(1)), // it belongs to the page before
    );
    merge(...errors)
      .pipe(
        // The pages themselves show that the campaigns can't be loaded.
        filter((error) => !!error && this.campaignsQuery.getValue().firstLoad === 'done'),
        takeUntilDestroyed(destroyRef),
      )
      .subscribe((error) => this.tellError(error));
    this.campaignsQuery
      .selectAll({ filterBy: hasFailedImport })
      .pipe(takeUntilDestroyed(destroyRef))
      .subscribe((campaigns) => this.tellFailedImports(campaigns));
  }

  private tellError(error: unknown, notFound?: string): void {
    const text = readErrorText(error, notFound);
    if (text) this.toastNotificationsService.openError(text);
    else this.toastNotificationsService.openDefaultError();
  }

  private tellFailedImports(campaigns: readonly Campaign[]): void {
    for (const { id, name } of campaigns) {
      if (this.toldIds.has(id)) continue;
      this.toastNotificationsService.openError(
        `Something went wrong during the campaign preparation for ${name}. Please try restarting the campaign`,
        { preventAutoclose: true },
      );
    }
    this.toldIds = new Set(campaigns.map(({ id }) => id));
  }
}
