import { getStore, type SettingsStore } from '../../400_shared/helpers/store.helper';

type LogOutSettings = { isUnfinished: boolean };

/** Remembers, even after a restart, whether the console still has to be told about a log-out. */
export class LogOutStore {
  private static store: SettingsStore<LogOutSettings> | undefined;

  static get isUnfinished(): boolean {
    return this.open().get('isUnfinished');
  }

  static set isUnfinished(isUnfinished: boolean) {
    if (isUnfinished !== this.isUnfinished) this.open().set('isUnfinished', isUnfinished);
  }

  private static open(): SettingsStore<LogOutSettings> {
    return (this.store ??= getStore<LogOutSettings>('Log_Out', {
      isUnfinished: { type: 'boolean', default: false },
    }));
  }
}
