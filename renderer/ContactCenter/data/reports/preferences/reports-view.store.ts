import { Service } from '@angular/core';
import { BaseEntityStore } from '@core/store/base-entity-store';
import { randomGuid } from '@core/utils/guid-utils.model';
import type { ReportData } from '../report.model';
import type { ReportPreferences } from './report-preferences.model';

/** `loading` is that of the shown report. `data` is null until its first answer. */
export type ReportsViewState = { data: ReportData | null };

/**
 * The views that the user has changed, and the answer to the active one. Each reports page has its
 * own.
 */
@Service({ autoProvided: false })
export class ReportsViewStore extends BaseEntityStore<ReportPreferences, ReportsViewState> {
  constructor() {
    super({ data: null }, { name: `reports-view__${randomGuid()}`, idKey: 'reportProfileId' });
  }
}
