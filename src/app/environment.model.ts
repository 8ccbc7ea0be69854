/*
 * Builds the application's settings object from the host's `config.json` and the place where the
 * program runs. `createEnvironment` reads no files and no process state, so its result depends
 * only on its two arguments. Paths are derived from `hostFolder` and `executable`, and the main
 * and the loading window go through the same helpers.
 */
import { basename, dirname, join } from 'node:path';
import { pathToFileURL } from 'node:url';

type PageFiles = { browserFile: string; rendererName: string };
/** The content of `config.json` in the host's folder. */
export type HostConfig = {
  appTitle: string;
  appUserModelId: string;
  productName: string;
  /**
   * Optional: if it's missing, the value in the result depends on `production`.
   */
  remoteReleasesUrl?: string;
  mainWindow: PageFiles;
  loadingWindow: PageFiles;
};

/**
 * Windows with equal partition names would share one Electron session, so different names keep
 * their cookies and storage apart.
 */
export type BrowserRecord = { title: string; partitionName: string };
/** A window whose page is part of the application. */
export type PageRecord = BrowserRecord & PageFiles & { pageEntry: string };

export type HostLocation = { hostFolder: string; executable: string; production: boolean };

export const getOrigin = (scheme: string, host: string): string => `${scheme}://${host}`;

export function createEnvironment(config: HostConfig, location: HostLocation) {
  const { hostFolder, executable, production } = location;
  const { appTitle: title, mainWindow, loadingWindow } = config;
  // Example: for `/apps/brevane/app-1/brevane.exe`, this is `/apps/brevane/app-1`, and `updateExe`
  // is `/apps/brevane/Update.exe`.
  const appFolder = dirname(executable);
  // The `renderer` folder is next to the host's folder: from `/app/main`, the name `loading` leads
  // to `/app/renderer/loading`.
  const pageFolder = (name: string) => join(hostFolder, '..', 'renderer', name);
  // A file URL rather than a path, so that spaces and other special characters are escaped.
  const pageEntry = ({ rendererName, browserFile }: PageFiles) =>
    pathToFileURL(join(pageFolder(rendererName), browserFile)).href;
  const protocol = 'https';
  const domain = 'desktop.brevane.example';
  const browsers = {
    auth: { title, partitionName: 'persist:auth' } satisfies BrowserRecord,
    main: {
      title,
      partitionName: 'persist:brevane',
      ...mainWindow,
      pageEntry: pageEntry(mainWindow),
      bridgeEntry: join(pageFolder(mainWindow.rendererName), 'bridge.js'),
    } satisfies PageRecord & { bridgeEntry: string },
    loading: {
      title,
      partitionName: 'loading', // Without "persist:", the session is only kept in memory.
      ...loadingWindow,
      pageEntry: pageEntry(loadingWindow),
    } satisfies PageRecord,
  };

  return {
    production,
    installer: {
      win32: {
        appFolder,
        updateExe: join(appFolder, '..', 'Update.exe'),
        exeName: basename(executable),
      },
    },
    application: {
      name: config.productName,
      protocol,
      domain,
      /** The pages have this https origin, so that the browser treats them like a website. */
      internalOrigin: getOrigin(protocol, domain),
      userModelId: config.appUserModelId,
      icon: { folder: join(hostFolder, 'assets', 'icons'), small: 'brevane-small.png' },
      browsers,
    },
    browserConfigName: 'app.config',
    checkUpdatesPeriod: 7_200_000, // Two hours.
    remoteReleasesUrl: config.remoteReleasesUrl ?? (production ? undefined : ''),
  } as const;
}
