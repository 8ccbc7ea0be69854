import type { WebFrameMain } from 'electron';
import type { EventEmitter } from 'node:events';
import { isPlaceholderPage } from '../browser/chromium.ts';
import {
  preventUnhandledRejection,
  type DevToolsSession,
  type PausedRequest,
} from '../browser/devtools.ts';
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

  /** `text` is Chromium's error text, such as "net::ERR_ABORTED". */
  constructor(text: string, url: string) {
    const code = text.replace('net::', '');
    const errno = errorCodes[code] ?? -2;
    super(`${code} (${errno}) loading '${url}'`);
    this.code = code;
    this.errno = errno;
    this.url = url;
  }
}

/** The main frame of a page. Events about other frames contain no frame object. */
class Frame implements Pick<WebFrameMain, 'url' | 'origin' | 'parent'> {
  url = '';
  readonly parent: WebFrameMain | null = null;
  get origin(): string {
    return URL.canParse(this.url) ? new URL(this.url).origin : 'null';
  }
}

/** A call to `loadURL` that has not finished yet. */
type HostLoad = PromiseWithResolvers<void> & { url: string; errorText?: string };

/** Loads URLs for the host, and lets the host observe and cancel the page's own navigations. */
export class PageNavigation {
  readonly mainFrame = new Frame();
  private readonly contents: EventEmitter;
  private targetId = '';
  private hostLoad: HostLoad | undefined;
  private isHostNavigating = false;
  /** Electron emits `will-navigate` only if the page itself started the navigation. */
  private mustEmitWillNavigate = false;
  private isErrorPage = false;
  private httpStatus = 200;

  constructor(contents: EventEmitter) {
    this.contents = contents;
  }

  /**
   * Loads a URL. Resolves when the page has loaded. Rejects if loading fails or another navigation
   * starts.
   */
  async navigate(page: DevToolsSession, url: string): Promise<void> {
    this.abortHostLoad();
    const load: HostLoad = { ...Promise.withResolvers<void>(), url };
    this.hostLoad = load;
    preventUnhandledRejection(load.promise); // The promise can reject before it is returned.
    this.isHostNavigating = true;
    const { errorText, loaderId } = await page.send('Page.navigate', { url });
    this.isHostNavigating = false;
    load.errorText = errorText;
    if (errorText === 'net::ERR_ABORTED') this.abortHostLoad();
    const hasOnlyFragmentChanged = !errorText && !loaderId;
    if (hasOnlyFragmentChanged) load.resolve();
    return load.promise;
  }

  async reload(page: DevToolsSession): Promise<void> {
    this.isHostNavigating = true;
    await page.send('Page.reload');
  }

  abortHostLoad(): void {
    this.hostLoad?.reject(new LoadError('net::ERR_ABORTED', this.hostLoad.url));
    this.hostLoad = undefined;
  }

  trackNavigations(page: DevToolsSession, targetId: string): void {
    this.targetId = targetId;
    page.on('Page.frameStartedNavigating', ({ frameId, url, navigationType }) => {
      if (isPlaceholderPage(url) || /sameDocument/i.test(navigationType)) return;
      if (frameId === targetId) this.beginNavigation();
      this.emitNavigationEvent('did-start-navigation', url, frameId);
    });
    page.on('Page.navigatedWithinDocument', ({ frameId, url }) => {
      const isSameDocument = true;
      this.emitNavigationEvent('did-start-navigation', url, frameId, isSameDocument);
      if (frameId === targetId) this.mainFrame.url = url;
    });
    page.on('Page.frameNavigated', ({ frame }) => {
      const { id, url, urlFragment = '', unreachableUrl: failedUrl } = frame;
      if (isPlaceholderPage(url)) return;
      const isMainFrame = id === targetId;
      const fullUrl = url + urlFragment;
      if (isMainFrame) this.mainFrame.url = failedUrl ?? fullUrl;
      if (failedUrl !== undefined) this.reportFailure(failedUrl, isMainFrame);
      else if (isMainFrame) {
        emitEvent(this.contents, 'did-navigate', {}, fullUrl, this.httpStatus, '');
      }
    });
    page.on('Page.loadEventFired', () => {
      const isPlaceholder = this.mainFrame.url === '';
      if (isPlaceholder || this.isErrorPage) return;
      emitEvent(this.contents, 'did-finish-load');
      this.hostLoad?.resolve();
      this.hostLoad = undefined;
    });
  }

  /**
   * Asks the host about a request that would navigate a frame. Returns true if the host cancels it.
   */
  letHostCancel({ request, frameId, resourceType, redirectedRequestId }: PausedRequest): boolean {
    if (resourceType !== 'Document') return false;
    const isRedirect = redirectedRequestId !== undefined;
    if (isRedirect) return this.emitNavigationEvent('will-redirect', request.url, frameId);
    const isMainFrame = frameId === this.targetId;
    if (!isMainFrame || !this.mustEmitWillNavigate) return false;
    this.mustEmitWillNavigate = false;
    return this.emitNavigationEvent('will-navigate', request.url, frameId);
  }

  /** Stores the HTTP status of a page for the `did-navigate` event, which is emitted later. */
  storeHttpStatus({ frameId, resourceType, responseStatusCode }: PausedRequest): void {
    if (resourceType !== 'Document' || frameId !== this.targetId) return;
    this.httpStatus = responseStatusCode ?? 200;
  }

  private beginNavigation(): void {
    this.isErrorPage = false;
    this.httpStatus = 200;
    const isStartedByPage = !this.isHostNavigating;
    this.isHostNavigating = false;
    this.mustEmitWillNavigate = isStartedByPage;
    if (isStartedByPage) this.abortHostLoad(); // The page's navigation replaces the host's.
  }

  private reportFailure(url: string, isMainFrame: boolean): void {
    const load = isMainFrame ? this.hostLoad : undefined;
    const error = new LoadError(load?.errorText ?? 'net::ERR_FAILED', url);
    emitEvent(this.contents, 'did-fail-load', {}, error.errno, error.code, url, isMainFrame);
    if (!isMainFrame) return;
    this.isErrorPage = true;
    load?.reject(error);
    this.hostLoad = undefined;
  }

  /** Returns true if the host has prevented the navigation. */
  private emitNavigationEvent(
    name: string,
    url: string,
    frameId: string,
    isSameDocument = false,
  ): boolean {
    const isMainFrame = frameId === this.targetId;
    const frame = isMainFrame ? this.mainFrame : null;
    const details = { url, isSameDocument, isMainFrame, frame, initiator: null };
    const argumentsForOldListeners = [url, isSameDocument, isMainFrame];
    return emitEvent(this.contents, name, details, ...argumentsForOldListeners);
  }
}
