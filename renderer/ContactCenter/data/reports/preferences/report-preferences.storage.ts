import { inject, Service } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { type StorageKind, StorageService } from '@core/platform/storage.service';
import { isDefined } from '@core/utils/value-utils.model';
import type { ReportProfile } from '../report-profile.model';
import type { ReportPreferences } from './report-preferences.model';
import { restoreReportPreferences } from './restore-preferences.model';

/** Keeps the views of the signed-in user in the browser. */
@Service()
export class ReportPreferencesStorage {
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly storageService = inject(StorageService);

  /** Without profiles, also returns records of profiles that no longer exist. */
  getAll(profiles?: readonly ReportProfile[]): ReportPreferences[] {
    const { key, kind } = this.getPlace();
    const records = this.storageService.getItem(key, kind);
    if (!Array.isArray(records)) return [];
    return records.map((record) => restoreReportPreferences(record, profiles)).filter(isDefined);
  }

  /** The searched text is not kept, only what was typed. */
  save(preferences: ReportPreferences): void {
    const saved = { ...preferences, search: { ...preferences.search, target: '' } };
    const records = this.getAll();
    const position = records.findIndex(
      ({ reportProfileId }) => reportProfileId === preferences.reportProfileId,
    );
    records.splice(position < 0 ? records.length : position, 1, saved);
    const { key, kind } = this.getPlace();
    this.storageService.setItem(key, records, kind);
  }

  /** A manager who works in the name of a tenant leaves nothing behind. */
  private getPlace(): { key: string; kind: StorageKind } {
    const { profile, managerInfo } = this.configStateQuery.getValue();
    return {
      key: `report-preferences_${profile?.id}`,
      kind: managerInfo ? 'session' : 'local',
    };
  }
}
