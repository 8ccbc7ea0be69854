import { Service } from '@angular/core';
import { BaseEntityStore } from '@core/store/base-entity-store';
import { randomGuid } from '@core/utils/guid-utils.model';
import type { ReportResults } from '../report-results.model';
import type { ReportPreferences } from './report-preferences.model';

/** `results` belongs to the active report. */
export type ReportsViewState = { results: ReportResults };

export const noResults: ReportResults = { state: 'loading', answer: null };

/**
 * The settings that the user has changed, and the results of the active report. Each visit to the
 * reports page creates a new store.
 */
@Service({ autoProvided: false })
export class ReportsViewStore extends BaseEntityStore<ReportPreferences, ReportsViewState> {
  constructor() {
    super(
      { results: noResults },
      { name: `reports-view__${randomGuid()}`, idKey: 'reportProfileId' },
    );
  }
}
