/*
 * Watches the edited campaign's assignments, the dispositions of its dialing mode and the default
 * results, and writes corrected assignments back to the editor. The write changes the campaign
 * that is being watched, so the check runs again on its own result. The subscription starts in the
 * constructor, so the class works only once something injects it.
 */
import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { CampaignsQuery } from '@data/campaigns/campaigns.query';
import { combineLatest, switchMap } from 'rxjs';
import { fitAssignmentsToMode } from './campaign-delta.model';
import { CampaignEditorQuery } from './campaign-editor.query';
import { CampaignEditorService } from './campaign-editor.service';

/** Adds and removes the edited campaign's system dispositions so that they fit its dialing mode. */
@Service({ autoProvided: false })
export class CampaignEditorDispositionsNormalizer {
  private readonly campaignEditorQuery = inject(CampaignEditorQuery);
  private readonly campaignEditorService = inject(CampaignEditorService);
  private readonly campaignsQuery = inject(CampaignsQuery);

  constructor() {
    // `switchMap` drops the previous mode's dispositions, so a late result for that mode can't
    // replace the current one.
    const allowedDispositions$ = this.campaignEditorQuery
      .selectUpdate(({ mode }) => mode)
      .pipe(switchMap((mode) => this.campaignsQuery.selectDispositionsByMode(mode)));
    combineLatest([
      this.campaignEditorQuery.selectUpdate(
        ({ dialerSettings }) => dialerSettings.dispositionAssignments,
      ),
      allowedDispositions$,
      this.campaignsQuery.select('defaultAssignments'),
    ])
      .pipe(takeUntilDestroyed())
      .subscribe(([assignments = {}, allowedDispositions, defaultResults]) => {
        const allowedIds = allowedDispositions.map(({ id }) => id);
        const fittingAssignments = fitAssignmentsToMode(assignments, allowedIds, defaultResults);
        // Ends the cycle: `fitAssignmentsToMode` returns the same object if nothing needs to
        // change. A comparison with a fresh copy would write forever.
        if (fittingAssignments === assignments) return;
        this.campaignEditorService.setDispositionAssignments(fittingAssignments);
      });
  }
}
