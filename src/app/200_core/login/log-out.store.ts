import type Conf from 'conf';
import { getStore } from '../../400_shared/helpers/store.helper';

type LogOutSettings = { isUnfinished: boolean };

/** Remembers over a restart that the console has not heard of a log-out. */
export class LogOutStore {
  private static store: Conf<LogOutSettings> | undefined;

  static get isUnfinished(): boolean {
    return this.open().get('isUnfinished');
  }

  static set isUnfinished(isUnfinished: boolean) {
    if (isUnfinished !== this.isUnfinished) this.open().set('isUnfinished', isUnfinished);
  }

  private static open(): Conf<LogOutSettings> {
    return (this.store ??= getStore<LogOutSettings>('Log_Out', {
      isUnfinished: { type: 'boolean', default: false },
    }));
  }
}
