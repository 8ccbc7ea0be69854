import { getStore, type SettingsStore } from '../../../400_shared/helpers/store.helper';

/**
 * `lastUpdatedVersion` is the version that was just installed by an update. It is null again after
 * the first start of that version.
 */
type VersionUpdateToolSettings = { lastUpdatedVersion: string | null };

export class VersionUpdateToolStore {
  private static store: SettingsStore<VersionUpdateToolSettings> | undefined;

  static get<K extends keyof VersionUpdateToolSettings>(key: K): VersionUpdateToolSettings[K] {
    return this.open().get(key);
  }

  static set<K extends keyof VersionUpdateToolSettings>(
    key: K,
    value: VersionUpdateToolSettings[K],
  ): void {
    this.open().set(key, value);
  }

  private static open(): SettingsStore<VersionUpdateToolSettings> {
    return (this.store ??= getStore<VersionUpdateToolSettings>('Version_Update_Tool', {
      lastUpdatedVersion: { type: ['string', 'null'], default: null },
    }));
  }
}
