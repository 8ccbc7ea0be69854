import { inject, Service } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { type StorageKind, StorageService } from '@core/platform/storage.service';
import { isDefined } from '@core/utils/value-utils.model';
import type { ReportProfile } from '../report-profile.model';
import type { ReportPreferences } from './report-preferences.model';
import { restoreReportPreferences } from './restore-preferences.model';

/** Stores the signed-in user's report settings in the browser. */
@Service()
export class ReportPreferencesStorage {
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly storageService = inject(StorageService);

  /**
   * Returns the stored settings of all reports. If `profiles` is passed, leaves out reports that no
   * longer exist.
   */
  getAll(profiles?: readonly ReportProfile[]): ReportPreferences[] {
    const { key, kind } = this.getStorageLocation();
    const records = this.storageService.getItem(key, kind);
    if (!Array.isArray(records)) return [];
    return records.map((record) => restoreReportPreferences(record, profiles)).filter(isDefined);
  }

  /**
   * Stores the settings of one report. Clears the search's `target`, so that no search is active
   * when the report is opened again.
   */
  save(preferences: ReportPreferences): void {
    const inactiveSearch = { ...preferences.search, target: '' };
    const savedPreferences = { ...preferences, search: inactiveSearch };
    const allPreferences = this.getAll();
    const previousIndex = allPreferences.findIndex(
      ({ reportProfileId }) => reportProfileId === preferences.reportProfileId,
    );
    if (previousIndex === -1) allPreferences.push(savedPreferences);
    else allPreferences[previousIndex] = savedPreferences;
    const { key, kind } = this.getStorageLocation();
    this.storageService.setItem(key, allPreferences, kind);
  }

  /** In manage mode, the settings are only kept until the browser tab is closed. */
  private getStorageLocation(): { key: string; kind: StorageKind } {
    const { profile, managerInfo } = this.configStateQuery.getValue();
    return {
      key: `report-preferences_${profile?.id}`,
      kind: managerInfo ? 'session' : 'local',
    };
  }
}
