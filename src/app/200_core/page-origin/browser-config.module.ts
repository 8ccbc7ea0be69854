/*
 * Loads the main page's configuration from disk, keeps it in memory and uses its web console
 * address to convert page URLs. `init` must finish before `getConfig` or `convertHandlerUrl` is
 * called, because both throw without a configuration.
 */
import { net } from 'electron';
import type { WindowConfig } from '@bridge/window-config.model';
import { environment } from '../../environment';
import { TraceModule } from '../log/trace.module';
import { mapPath, toConsoleAddress } from './origin.model';
import { readWindowConfig } from './window-config.model';

const { internalOrigin, browsers } = environment.application;

/** Reads the page's configuration file once per process. */
export class BrowserConfigModule {
  private static config: WindowConfig | null = null;

  static async init(): Promise<void> {
    if (this.config) throw new Error('[BrowserConfigModule.Init]: Config is already initialized');
    try {
      const address = `${internalOrigin}/${environment.browserConfigName}`;
      // Maps the internal https address to a "file:" URL in the page's folder.
      const file = mapPath(address, browsers.main);
      console.log('[BrowserConfigModule]: Load config ->', file);
      const response = await net.fetch(file);
      if (!response.ok) throw new Error(`Not readable: ${response.status}`);
      // Assigned only after the text has been read and validated. After a failure before this
      // point the field stays null, so `init` may be called again.
      this.config = readWindowConfig(await response.text());
      TraceModule.hideParameter(this.config.authQueryParam);
    } catch (error) {
      console.error('[BrowserConfigModule.GetConfig]:', error);
      // Rethrown after logging, so the caller learns that there is no configuration.
      throw error;
    }
  }

  static getConfig(): WindowConfig {
    if (!this.config) throw new Error('[BrowserConfigModule.GetConfig]: Config not initialized');
    return this.config;
  }
}

/** Converts the URL of a page in this application to the URL of that page in the web console. */
export const convertHandlerUrl = (address: string): string =>
  toConsoleAddress(address, internalOrigin, BrowserConfigModule.getConfig().appUrl);
