/*
 * Starts the host. Logging, the `open-url` listener and the handler of uncaught errors are set up
 * at once, and `start` runs when Electron is ready. It stops early after an installer command or
 * in a second instance; otherwise it migrates, starts the updater in production, and hands the
 * stored link to `AppModule`.
 */
import { app } from 'electron';
import { ExitCode } from '../app/400_shared/helpers/exit-code.model';
import { AppUserModelId } from '../app/200_core/installer/app-user-model-id';
import { Installer } from '../app/200_core/installer/installer';
import { TraceModule } from '../app/200_core/log/trace.module';
import { MigrationModule } from '../app/200_core/migrations/migration.module';
import { platformUpdater } from '../app/200_core/version-update-tool/platform-updater';
import { environment } from '../app/environment';
import { AppModule } from './app.module';

TraceModule.init();

// On macOS, the link that starts the application arrives before the application is ready.
let launchLink = '';
app.once('open-url', (event, address) => {
  event.preventDefault();
  launchLink ||= address;
});

process.on('uncaughtException', (error) => console.error('[UncaughtException]:', error));

async function start(): Promise<void> {
  AppUserModelId.init();
  const hasRunInstallerCommand = Installer.check();
  if (hasRunInstallerCommand) return;
  // Comes before the migration, so that a second instance never runs it next to the first.
  if (!app.requestSingleInstanceLock()) {
    console.log('[Bootstrap]: The lock was not received');
    app.quit();
    return;
  }
  await MigrationModule.init();
  if (environment.production) platformUpdater()?.init();
  void new AppModule().init(launchLink);
}

app
  .whenReady()
  .then(start)
  .catch((error: unknown) => {
    console.error('[App.WhenReady]:', error);
    app.exit(ExitCode.EX_SOFTWARE);
  });
