/*
 * Combines the stored campaign with the delta in the editor store and offers the result as
 * streams. `stored$` is the source of the others: `edited$` applies the delta to it, and
 * `isChanged$` compares the two. Because the stored campaign is watched rather than copied, a
 * colleague's update appears beneath the user's unsaved changes.
 */
import { inject, Service } from '@angular/core';
import { BaseQuery } from '@core/store/base-query';
import { filterDefined } from '@core/utils/stream-operators.model';
import { isCampaignInProgress } from '@data/campaigns/campaign-rules.model';
import type { Campaign, CampaignState } from '@data/campaigns/campaign.model';
import { CampaignsQuery } from '@data/campaigns/campaigns.query';
import {
  combineLatest,
  distinctUntilChanged,
  map,
  type Observable,
  of,
  shareReplay,
  switchMap,
} from 'rxjs';
import { applyDelta, type CampaignDelta, isChanged } from './campaign-delta.model';
import { CampaignEditorInitializer } from './campaign-editor-initializer';
import { type CampaignEditorState, CampaignEditorStore } from './campaign-editor.store';

/**
 * In any other state, such as 'Running' or 'Completed', `isCurrentCampaignEditable` emits false.
 */
const editableStates: readonly CampaignState[] = [
  'Draft',
  'Incomplete',
  'Paused',
  'Scheduled',
  'Ready',
];

/** Provides the campaign that is being edited, once it has been loaded. */
@Service({ autoProvided: false })
export class CampaignEditorQuery extends BaseQuery<CampaignEditorState> {
  private readonly campaignsQuery = inject(CampaignsQuery);

  /**
   * Emits null until an id is stored, the campaign once it is known, and undefined if there is
   * neither a campaign nor a version from before the edit. `selectExists` depends on the
   * difference between null and undefined.
   */
  private readonly stored$ = this.select('editedCampaignId').pipe(
    switchMap((id) => {
      if (id === null) return of(null);
      // If a colleague deletes the campaign, the editor continues with the version from before the
      // edit. Otherwise, the form would close and the user's changes would be lost.
      const replaceDeleted = (campaign?: Campaign) =>
        campaign ?? this.getValue().campaignBeforeEdit ?? undefined;
      return this.campaignsQuery.selectEntity(id).pipe(map(replaceDeleted));
    }),
    shareReplay({ bufferSize: 1, refCount: true }),
  );
  /**
   * With an empty delta, `applyDelta` returns the stored object itself, so `distinctUntilChanged`,
   * which compares references, suppresses repeated emissions.
   */
  private readonly edited$ = combineLatest([
    this.stored$.pipe(filterDefined()),
    this.select('delta'),
  ]).pipe(
    map(([stored, delta]) => applyDelta(stored, delta)),
    distinctUntilChanged(),
    shareReplay({ bufferSize: 1, refCount: true }),
  );
  /**
   * `isRecordListEdited` counts as a change even if the delta is empty. Otherwise the values
   * decide, so setting a field back to its stored value makes this false again.
   */
  private readonly isChanged$ = combineLatest([
    this.stored$.pipe(filterDefined()),
    this.select(),
  ]).pipe(
    map(
      ([stored, { delta, isRecordListEdited }]) => isRecordListEdited || isChanged(stored, delta),
    ),
    distinctUntilChanged(),
    shareReplay({ bufferSize: 1, refCount: true }),
  );

  constructor() {
    // Kept in a local variable because `this` can't be used before `super` has been called.
    const campaignEditorInitializer = inject(CampaignEditorInitializer);
    super(inject(CampaignEditorStore), (options) => campaignEditorInitializer.init(options));
  }

  /** Emits null while the campaign is loading, then whether the campaign exists. */
  selectExists(): Observable<boolean | null> {
    return this.stored$.pipe(map((campaign) => (campaign === null ? null : !!campaign)));
  }

  /** Emits the stored campaign, without the user's changes. */
  selectCurrentCampaign(): Observable<Campaign>;
  selectCurrentCampaign<Value>(project: (campaign: Campaign) => Value): Observable<Value>;
  selectCurrentCampaign(project: (campaign: Campaign) => unknown = (campaign) => campaign) {
    // Compares projected values by reference. A projection that builds a new object each time
    // therefore emits on every update of the campaign.
    return this.stored$.pipe(filterDefined(), map(project), distinctUntilChanged());
  }

  /** Emits the campaign with the user's changes. */
  selectUpdate(): Observable<Campaign>;
  selectUpdate<Value>(project: (campaign: Campaign) => Value): Observable<Value>;
  selectUpdate(project: (campaign: Campaign) => unknown = (campaign) => campaign) {
    // A projection to `mode`, for example, stays silent while the user edits only the name.
    return this.edited$.pipe(map(project), distinctUntilChanged());
  }

  /** Emits only the user's changes. */
  selectDelta(): Observable<CampaignDelta>;
  selectDelta<Value>(project: (delta: CampaignDelta) => Value): Observable<Value>;
  selectDelta(project: (delta: CampaignDelta) => unknown = (delta) => delta) {
    return this.select(({ delta }) => project(delta));
  }

  selectChangedFlag(): Observable<boolean> {
    return this.isChanged$;
  }

  isCurrentCampaignRunning(): Observable<boolean> {
    // Uses the stored state, so the user's unsaved changes have no influence on it.
    return this.selectCurrentCampaign(({ state }) => isCampaignInProgress(state));
  }

  isCurrentCampaignEditable(): Observable<boolean> {
    return this.selectCurrentCampaign(({ state }) => editableStates.includes(state));
  }
}
