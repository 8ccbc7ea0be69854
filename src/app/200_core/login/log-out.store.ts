import { getStore, type SettingsStore } from '../../400_shared/helpers/store.helper';

type LogOutSettings = { isUnfinished: boolean };

/** Stores on the disk whether a log-out still has to end the session in the web console. */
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
