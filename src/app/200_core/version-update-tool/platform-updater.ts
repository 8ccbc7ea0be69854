import { MacOSVersionUpdateToolModule } from './macos-version-update-tool.module';
import { VersionUpdateToolModule } from './version-update-tool.module';

/**
 * Returns the updater of the platform. There is none on Linux, where the system updates its
 * packages.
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
