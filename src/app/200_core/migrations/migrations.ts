import { app } from 'electron';

export type Migration = {
  id: string;
  /** If a "blocked" migration fails, the application doesn't start. */
  level: 'standart' | 'blocked';
  execute(): void | Promise<void>;
};

/** The migrations in the order in which they run. Each one runs only once on a computer. */
export const Migrations: Migration[] = [
  {
    id: 'migration-startup',
    level: 'standart',
    // Earlier versions left login items with these names on Windows.
    execute: () => {
      if (process.platform !== 'win32') return;
      for (const name of ['com.squirrel.Brevane.Brevane', 'Nortide.Brevane']) {
        app.setLoginItemSettings({ name, openAtLogin: false });
      }
    },
  },
];
