import { MacOSVersionUpdateToolModule } from './macos-version-update-tool.module';
import { VersionUpdateToolModule } from './version-update-tool.module';

/**
 * Returns the updater for this operating system. Returns null on Linux, where the system's package
 * manager updates the application.
 */
export function platformUpdater(): { init(): void; checkUpdates(): void } | null {
  switch (process.platform) {
    case 'win32':
      return VersionUpdateToolModule;
    case 'darwin':
      return MacOSVersionUpdateToolModule;
    default:
      return null;
  }
}
