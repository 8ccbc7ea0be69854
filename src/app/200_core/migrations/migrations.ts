import { app } from 'electron';

export type Migration = {
  id: string;
  /** The application does not start without a "blocked" one. */
  level: 'standart' | 'blocked';
  execute(): void | Promise<void>;
};

/** In the order in which they run, once on each machine. */
export const Migrations: Migration[] = [
  {
    id: 'migration-startup',
    level: 'standart',
    // Earlier installations have left login items under these names. Elsewhere an application has only its own.
    execute: () => {
      if (process.platform !== 'win32') return;
      for (const name of ['com.squirrel.Brevane.Brevane', 'Nortide.Brevane']) {
        app.setLoginItemSettings({ name, openAtLogin: false });
      }
    },
  },
];
