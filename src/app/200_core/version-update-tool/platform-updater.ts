import { MacOSVersionUpdateToolModule } from './macos-version-update-tool.module';
import { VersionUpdateToolModule } from './version-update-tool.module';

/** Linux has none: its packages are updated by the system. */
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
