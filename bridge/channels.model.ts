/** The names of all IPC channels between the desktop host and the page of the main window. */
export const IpcChannel = {
  InitApp: 'init:app',
  InitWebphone: 'init:webphone',
  NavigationDeclined: 'app:navigation.declined',
  Reload: 'app:reload',
  Version: 'updater:version',
  FirstrunAfterUpdate: 'updater:firstrun-after-update',
  RequestUpdate: 'updater:request-update',
  Update: 'updater:update',
  NewRelease: 'updater:new-release',
  Number: 'webphone:number',
  NotificationShow: 'notification:show',
  NotificationClick: 'notification:onclick',
  NotificationClose: 'notification:close',
  WindowFocus: 'window:focus',
  ConsoleInfo: 'console:info',
  ConsoleLog: 'console:log',
  ConsoleWarn: 'console:warn',
  ConsoleError: 'console:error',
} as const;

/** The messages from the page to the host. */
export type PageMessages = {
  [IpcChannel.InitApp]: [];
  [IpcChannel.InitWebphone]: [];
  [IpcChannel.NavigationDeclined]: [routePath: string];
  [IpcChannel.Reload]: [];
  [IpcChannel.RequestUpdate]: [];
  [IpcChannel.Update]: [];
  [IpcChannel.NotificationClose]: [id: string];
  [IpcChannel.WindowFocus]: [];
  [IpcChannel.ConsoleInfo]: unknown[];
  [IpcChannel.ConsoleLog]: unknown[];
  [IpcChannel.ConsoleWarn]: unknown[];
  [IpcChannel.ConsoleError]: unknown[];
};

/** The requests from the page to the host. */
export type PageRequests = {
  [IpcChannel.Version]: { payload: []; answer: string };
  [IpcChannel.FirstrunAfterUpdate]: { payload: [version: string]; answer: boolean };
  /** The answer is the id of the new notification. */
  [IpcChannel.NotificationShow]: {
    payload: [title: string, options?: PlatformNotificationOptions];
    answer: string;
  };
};

/** The messages from the host to the page. */
export type HostMessages = {
  [IpcChannel.NewRelease]: [release: NewReleaseData];
  [IpcChannel.Number]: [number: string];
  [IpcChannel.NotificationClick]: [id: string];
};

export type PlatformNotificationOptions = {
  body?: string;
  /** A path in the page's folder, such as "assets/images/webphone/incoming-accepted.png". */
  icon?: string;
  silent?: boolean;
  actions?: { title: string }[];
};

/** A new release of the application that has been downloaded and can be installed. */
export type NewReleaseData = {
  releaseName: string;
  releaseNotes: string;
  releaseDate: Date;
  updateURL: string;
};

export const consoleLevels = ['info', 'log', 'warn', 'error'] as const;
export type ConsoleLevel = (typeof consoleLevels)[number];

/**
 * What the desktop host provides to the page, as `window.platform`. Missing in an ordinary browser.
 */
export type PlatformBridge = {
  type: 'Desktop';
  updater: {
    getVersion(): Promise<string>;
    /** Makes the host report the downloaded release again, in case the page subscribed too late. */
    requestUpdate(): void;
    /** Quits the application and installs the downloaded release. */
    updatePlatform(): void;
    /** Returns true only once, on the first start after an update. */
    isFirstrunAfterUpdate(version: string): Promise<boolean>;
    onNewRelease(callback: (release: NewReleaseData) => void): void;
  };
  notification: {
    show(title: string, options?: PlatformNotificationOptions): Promise<string>;
    onclick(id: string, callback: () => void): void;
    close(id: string): void;
  };
  console: Record<ConsoleLevel, (...data: unknown[]) => void>;
  /**
   * Call this with "app" when the main window can be shown, and with "webphone" when the softphone
   * is ready to dial.
   */
  init(kind: 'app' | 'webphone'): void;
  /** Shows and focuses the application's main window. */
  focus(): void;
  /**
   * Opens a page of the web console in the user's browser, because the application doesn't have
   * that page.
   */
  navigationDeclined(routePath: string): void;
  reload(): void;
  onNumberTransferred(callback: (number: string) => void): void;
};

export const IpcErrorCode = { Forbidden: 401 } as const;
export type IpcErrorCode = (typeof IpcErrorCode)[keyof typeof IpcErrorCode];

export const generateIpcError = (code: IpcErrorCode): string => `error:${code}`;

/** Returns the code of an error response such as "error:5", or undefined for any other response. */
export function parseIpcError(answer: string): number | undefined {
  const [mark, code] = answer.split(':');
  return mark === 'error' && code && Number.isFinite(Number(code)) ? Number(code) : undefined;
}
