import type { WebFrameMain } from 'electron';
import type { EventEmitter } from 'node:events';
import { isFirstPage } from '../browser/chromium.ts';
import type { DevToolsSession, PausedRequest } from '../browser/devtools.ts';
import { emitEvent } from '../events.ts';

const errorCodes: Record<string, number> = {
  ERR_FAILED: -2,
  ERR_ABORTED: -3,
  ERR_TIMED_OUT: -7,
  ERR_CONNECTION_CLOSED: -100,
  ERR_CONNECTION_RESET: -101,
  ERR_CONNECTION_REFUSED: -102,
  ERR_NAME_NOT_RESOLVED: -105,
  ERR_INTERNET_DISCONNECTED: -106,
  ERR_CERT_AUTHORITY_INVALID: -202,
};

/** The error with which Electron's `loadURL` rejects. */
class LoadError extends Error {
  readonly code: string;
  readonly errno: number;
  readonly url: string;

  /** `text` is the error text of Chromium, such as "net::ERR_ABORTED". */
  constructor(text: string, url: string) {
    const code = text.replace('net::', '');
    const errno = errorCodes[code] ?? -2;
    super(`${code} (${errno}) loading '${url}'`);
    this.code = code;
    this.errno = errno;
    this.url = url;
  }
}

/** The main frame. Events about other frames are also reported, but without a frame object. */
class Frame implements Pick<WebFrameMain, 'url' | 'origin' | 'parent'> {
  url = '';
  readonly parent: WebFrameMain | null = null;
  get origin(): string {
    return URL.canParse(this.url) ? new URL(this.url).origin : 'null';
  }
}

type Load = PromiseWithResolvers<void> & { url: string; failure?: string };

/**
 * Tracks a page's navigations and lets the host cancel them. Also settles the promises of pages
 * that the host itself has loaded.
 */
export class PageNavigation {
  readonly mainFrame = new Frame();
  private readonly contents: EventEmitter;
  private targetId = '';
  private load: Load | undefined;
  /**
   * True while the host itself loads a page, because Electron doesn't
   * emit `will-navigate` in that case.
   */
  private isHostNavigating = false;
  private isPageNavigating = false;
  private hasFailed = false;
  private httpStatus = 200;

  constructor(contents: EventEmitter) {
    this.contents = contents;
  }

  /**
   * Loads a URL. Resolves when the page has loaded. Rejects if loading
   * fails or another navigation starts.
   */
  async navigate(page: DevToolsSession, url: string): Promise<void> {
    this.abortLoad();
    const load: Load = { ...Promise.withResolvers<void>(), url };
    this.load = load;
    load.promise.catch(() => undefined); // It can reject before this function returns it.
    this.isHostNavigating = true;
    const { errorText, loaderId } = await page.send('Page.navigate', { url });
    this.isHostNavigating = false;
    load.failure = errorText;
    if (errorText === 'net::ERR_ABORTED') this.abortLoad();
    if (!errorText && !loaderId) load.resolve(); // Only the fragment has changed.
    return load.promise;
  }

  async reload(page: DevToolsSession): Promise<void> {
    this.isHostNavigating = true;
    await page.send('Page.reload');
  }

  abortLoad(): void {
    this.load?.reject(new LoadError('net::ERR_ABORTED', this.load.url));
    this.load = undefined;
  }

  follow(page: DevToolsSession, targetId: string): void {
    this.targetId = targetId;
    page.on('Page.frameStartedNavigating', ({ frameId, url, navigationType }) => {
      if (isFirstPage(url) || /sameDocument/i.test(navigationType)) return;
      if (frameId === targetId) this.start();
      this.report('did-start-navigation', url, frameId);
    });
    page.on('Page.navigatedWithinDocument', ({ frameId, url }) => {
      this.report('did-start-navigation', url, frameId, true);
      if (frameId === targetId) this.mainFrame.url = url;
    });
    page.on('Page.frameNavigated', ({ frame }) => {
      const { id, url, urlFragment = '', unreachableUrl } = frame;
      if (isFirstPage(url)) return;
      if (id === targetId) this.mainFrame.url = unreachableUrl ?? url + urlFragment;
      if (unreachableUrl !== undefined) this.fail(unreachableUrl, id === targetId);
      else if (id === targetId) {
        emitEvent(this.contents, 'did-navigate', {}, url + urlFragment, this.httpStatus, '');
      }
    });
    page.on('Page.loadEventFired', () => {
      // The host must not be notified about the empty first page or the browser's error page.
      if (this.mainFrame.url === '' || this.hasFailed) return;
      emitEvent(this.contents, 'did-finish-load');
      this.load?.resolve();
      this.load = undefined;
    });
  }

  /**
   * Asks the host about a request that would navigate a frame. Returns true if the host cancels it.
   */
  isRefused({ request, frameId, resourceType, redirectedRequestId }: PausedRequest): boolean {
    if (resourceType !== 'Document') return false;
    if (redirectedRequestId !== undefined) {
      return this.report('will-redirect', request.url, frameId);
    }
    if (frameId !== this.targetId || !this.isPageNavigating) return false;
    this.isPageNavigating = false;
    return this.report('will-navigate', request.url, frameId);
  }

  /** Stores the HTTP status, because the response arrives before the navigation is committed. */
  noteAnswer({ frameId, resourceType, responseStatusCode }: PausedRequest): void {
    if (resourceType !== 'Document' || frameId !== this.targetId) return;
    this.httpStatus = responseStatusCode ?? 200;
  }

  private start(): void {
    this.hasFailed = false;
    this.httpStatus = 200;
    this.isPageNavigating = !this.isHostNavigating;
    this.isHostNavigating = false;
    if (this.isPageNavigating) this.abortLoad(); // Another navigation has replaced the host's own.
  }

  private fail(url: string, isMainFrame: boolean): void {
    const load = isMainFrame ? this.load : undefined;
    const error = new LoadError(load?.failure ?? 'net::ERR_FAILED', url);
    if (isMainFrame) this.hasFailed = true;
    emitEvent(this.contents, 'did-fail-load', {}, error.errno, error.code, url, isMainFrame);
    load?.reject(error);
    if (isMainFrame) this.load = undefined;
  }

  private report(name: string, url: string, frameId: string, isSameDocument = false): boolean {
    const isMainFrame = frameId === this.targetId;
    const frame = isMainFrame ? this.mainFrame : null;
    const details = { url, isSameDocument, isMainFrame, frame, initiator: null };
    return emitEvent(this.contents, name, details, url, isSameDocument, isMainFrame);
  }
}
