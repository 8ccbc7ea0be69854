import { shell } from 'electron';
import { MigrationStore } from './migration.store';
import { Migrations, type Migration } from './migrations';

const tag = '[MigrationModule.ExecuteMigration]:';

export class MigrationModule {
  static async init(migrations = Migrations): Promise<void> {
    for (const migration of migrations) {
      if (!MigrationStore.has(migration.id)) await this.executeMigration(migration);
    }
  }

  /**
   * Runs a migration. A "standart" migration that fails is not repeated. A "blocked" migration that
   * fails prevents the application from starting.
   */
  private static async executeMigration({ id, level, execute }: Migration): Promise<void> {
    try {
      console.info(`${tag} Start migration ${id}`);
      await execute();
      MigrationStore.add({ id });
      console.info(`${tag} Migration ${id} completed`);
    } catch (error) {
      console.error(`${tag} Exceiption during migration ${id},${level}`, error);
      const isRequired = level === 'blocked';
      if (isRequired) {
        shell.beep();
        throw error;
      }
      MigrationStore.add({ id, message: error instanceof Error ? error.message : String(error) });
    }
  }
}
