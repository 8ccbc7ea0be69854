import { getStore, type SettingsStore } from '../../400_shared/helpers/store.helper';

/** `message` is only set if the migration has failed, and contains the error. */
type MigrationRecord = { id: string; message?: string };
type MigrationSettings = { migrations: Record<string, MigrationRecord> };

export class MigrationStore {
  private static store: SettingsStore<MigrationSettings> | undefined;

  static has(id: string): boolean {
    return Object.hasOwn(this.open().get('migrations'), id);
  }

  static add(record: MigrationRecord): void {
    const store = this.open();
    store.set('migrations', { ...store.get('migrations'), [record.id]: record });
  }

  private static open(): SettingsStore<MigrationSettings> {
    return (this.store ??= getStore<MigrationSettings>('Migration', {
      migrations: {
        type: 'object',
        default: {},
        additionalProperties: {
          type: 'object',
          properties: { id: { type: 'string' }, message: { type: 'string' } },
          required: ['id'],
        },
      },
    }));
  }
}
