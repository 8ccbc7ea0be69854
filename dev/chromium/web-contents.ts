import type { WebContents as ElectronWebContents, WebFrameMain } from 'electron';
import { EventEmitter, once } from 'node:events';
import { isFirstPage, type ChromiumWindow } from './chromium.ts';
import { DisconnectedError, type DevToolsSession, type PausedRequest } from './devtools.ts';
import { emitEvent } from './events.ts';
import { ipcMain } from './ipc-main.ts';
import { LoadError, netError } from './net-errors.ts';
import {
  bridgeBinding,
  bridgeReceiver,
  bridgeSource,
  type BridgeMessage,
  type HostMessage,
} from './page-bridge.ts';
import { PageRequests } from './page-requests.ts';
import type { Session } from './session.ts';
import { createValueCodec } from './value-codec.ts';

type WindowOpenHandler = Parameters<ElectronWebContents['setWindowOpenHandler']>[0];

const { encode, decode } = createValueCodec();

/** The page's own frame; other frames are only told of in navigation events. */
class Frame implements Pick<WebFrameMain, 'url' | 'origin' | 'parent'> {
  url = '';
  readonly parent: WebFrameMain | null = null;
  get origin(): string {
    return URL.canParse(this.url) ? new URL(this.url).origin : 'null';
  }
}

/** What the page's window lends it and wants to know. The host may drop every listener of the page itself. */
type PageOwner = {
  session: Session;
  bridgeScript: string | undefined;
  onEnd: () => void;
  /** The page was asked to unload and stays. */
  onStay: () => void;
  onTitle: (title: string) => void;
};

export class WebContents
  extends EventEmitter
  implements
    Pick<
      ElectronWebContents,
      | 'id'
      | 'send'
      | 'loadURL'
      | 'reload'
      | 'getURL'
      | 'getTitle'
      | 'isDestroyed'
      | 'executeJavaScript'
      | 'setWindowOpenHandler'
    >
{
  private static lastId = 0;

  readonly id = ++WebContents.lastId;
  readonly session: Session;
  readonly mainFrame = new Frame();
  private readonly owner: PageOwner;
  private readonly window: Promise<ChromiumWindow>;
  private windowOpenHandler: WindowOpenHandler = () => ({ action: 'deny' });
  private title = '';
  private hasEnded = false;
  /** The page asked for the navigation that comes next; the host's own are not reported as "will". */
  private isPageNavigating = false;
  private hasFailed = false;
  private failure = 'net::ERR_FAILED';

  constructor(window: Promise<ChromiumWindow>, owner: PageOwner) {
    super();
    this.owner = owner;
    this.session = owner.session;
    this.window = window.then(async (opened) => {
      await this.attach(opened);
      return opened;
    });
    this.window.catch(() => this.end()); // whoever uses the page next gets the error
  }

  getURL(): string {
    return this.mainFrame.url;
  }
  getTitle(): string {
    return this.title;
  }
  isDestroyed(): boolean {
    return this.hasEnded;
  }
  setWindowOpenHandler(handler: WindowOpenHandler): void {
    this.windowOpenHandler = handler;
  }

  async loadURL(url: string): Promise<void> {
    const { page } = await this.window;
    const loaded = once(this, 'did-finish-load');
    const { errorText, loaderId } = await page.send('Page.navigate', { url });
    if (errorText) {
      this.failure = errorText;
      throw new LoadError(errorText, url);
    }
    if (loaderId) await loaded;
  }

  reload(): void {
    this.command((page) => page.send('Page.reload'));
  }

  send(channel: string, ...values: unknown[]): void {
    this.post({ channel, values });
  }

  async executeJavaScript(code: string, userGesture = false): Promise<unknown> {
    const { page } = await this.window;
    const { result, exceptionDetails } = await page.send('Runtime.evaluate', {
      expression: code,
      userGesture,
      awaitPromise: true,
      returnByValue: true,
    });
    if (exceptionDetails) {
      throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
    }
    return result.value;
  }

  /** Asks the page to close; its unload question may keep it. */
  close(): void {
    this.command((page, { browser, targetId }) =>
      page.send('Page.close').catch((error: unknown) => {
        if (error instanceof DisconnectedError) throw error;
        // A page that failed to load has nothing to ask.
        return browser.send('Target.closeTarget', { targetId });
      }),
    );
  }

  /** Closes without a question. */
  destroy(): void {
    this.command((_, { browser, targetId }) => browser.send('Target.closeTarget', { targetId }));
    this.end();
  }

  private end(): void {
    if (this.hasEnded) return;
    this.hasEnded = true;
    this.emit('destroyed');
    this.owner.onEnd();
  }

  private post(message: HostMessage): void {
    const text = JSON.stringify(encode(message));
    const expression = `globalThis.${bridgeReceiver}?.(${text})`;
    this.command((page) => page.send('Runtime.evaluate', { expression }));
  }

  /** For commands nobody waits for: a page that closes meanwhile needs them no more. */
  private command(run: (page: DevToolsSession, window: ChromiumWindow) => Promise<unknown>): void {
    this.window
      .then((window) => run(window.page, window))
      .catch((error: unknown) => {
        if (!(error instanceof DisconnectedError)) console.error('[WebContents]:', error);
      });
  }

  private async attach({ page, browser, targetId }: ChromiumWindow): Promise<void> {
    const { bridgeScript } = this.owner;
    const requests = new PageRequests(page, this.session, (paused) =>
      this.isNavigationRefused(paused, targetId),
    );
    page.on('Fetch.requestPaused', (paused) => this.command(() => requests.handle(paused)));
    this.followNavigation(page, targetId);
    page.on('Page.loadEventFired', () => {
      if (this.mainFrame.url !== '' && !this.hasFailed) emitEvent(this, 'did-finish-load');
    });
    page.on('Page.javascriptDialogOpening', ({ type }) => {
      if (type !== 'beforeunload') return;
      // Refusing the page's objection lets it unload; without a listener the page stays, as in Electron.
      const accept = emitEvent(this, 'will-prevent-unload');
      if (!accept) this.owner.onStay();
      this.command(() => page.send('Page.handleJavaScriptDialog', { accept }));
    });
    page.on('Page.windowOpen', ({ url, windowName, windowFeatures }) => {
      const features = windowFeatures.join();
      const details = { url, frameName: windowName, features, disposition: 'new-window' };
      this.windowOpenHandler(details as Parameters<WindowOpenHandler>[0]);
    });
    browser.on('Target.targetCreated', ({ targetInfo }) => {
      if (targetInfo.openerId !== targetId) return;
      this.command(() => browser.send('Target.closeTarget', { targetId: targetInfo.targetId }));
    });
    browser.on('Target.targetInfoChanged', ({ targetInfo }) => {
      const { title, url } = targetInfo;
      if (targetInfo.targetId !== targetId || title === this.title || isFirstPage(url)) return;
      this.title = title;
      this.owner.onTitle(this.title);
    });
    page.on('Inspector.targetCrashed', () =>
      emitEvent(this, 'render-process-gone', {}, { reason: 'crashed', exitCode: 1 }),
    );
    page.on('close', () => this.end());

    await Promise.all([
      page.send('Page.enable'),
      page.send('Fetch.enable', { patterns: [{ urlPattern: '*' }] }),
      ...(bridgeScript === undefined ? [] : this.installBridge(page, bridgeScript)),
    ]);
  }

  private installBridge(page: DevToolsSession, script: string): Promise<unknown>[] {
    page.on('Runtime.bindingCalled', async ({ name, payload }) => {
      if (name !== bridgeBinding) return;
      const message = decode(payload) as BridgeMessage;
      const answer = await ipcMain.receive(message, { sender: this, senderFrame: this.mainFrame });
      if (answer) this.post(answer);
    });
    return [
      page.send('Runtime.enable'),
      page.send('Runtime.addBinding', { name: bridgeBinding }),
      page.send('Page.addScriptToEvaluateOnNewDocument', { source: bridgeSource(script) }),
    ];
  }

  private navigation(url: string, isMainFrame: boolean, isSameDocument = false) {
    const frame = isMainFrame ? this.mainFrame : null;
    return { url, isMainFrame, isSameDocument, frame, initiator: null };
  }

  private followNavigation(page: DevToolsSession, targetId: string): void {
    page.on('Page.frameRequestedNavigation', ({ frameId }) => {
      if (frameId === targetId) this.isPageNavigating = true;
    });
    page.on('Page.frameStartedNavigating', ({ frameId, url }) => {
      if (isFirstPage(url)) return;
      const isMainFrame = frameId === targetId;
      emitEvent(
        this,
        'did-start-navigation',
        this.navigation(url, isMainFrame),
        url,
        false,
        isMainFrame,
      );
    });
    page.on('Page.navigatedWithinDocument', ({ frameId, url }) => {
      const isMainFrame = frameId === targetId;
      const details = this.navigation(url, isMainFrame, true);
      emitEvent(this, 'did-start-navigation', details, url, true, isMainFrame);
      if (isMainFrame) this.mainFrame.url = url;
      emitEvent(this, 'did-navigate-in-page', {}, url, isMainFrame);
    });
    page.on('Page.frameNavigated', ({ frame }) => {
      if (isFirstPage(frame.url)) return;
      const isMainFrame = frame.id === targetId;
      if (isMainFrame) this.hasFailed = frame.unreachableUrl !== undefined;
      if (frame.unreachableUrl) {
        const { code, name } = netError(this.failure);
        this.failure = 'net::ERR_FAILED';
        emitEvent(this, 'did-fail-load', {}, code, name, frame.unreachableUrl, isMainFrame);
      }
      if (!isMainFrame) return;
      this.mainFrame.url = frame.unreachableUrl ?? frame.url + (frame.urlFragment ?? '');
      emitEvent(this, 'did-navigate', {}, this.mainFrame.url);
    });
  }

  /** Asks the host about a navigation of the page; of the host's own only redirects are its question. */
  private isNavigationRefused(
    { request, frameId, resourceType, redirectedRequestId }: PausedRequest,
    targetId: string,
  ): boolean {
    if (resourceType !== 'Document') return false;
    const isMainFrame = frameId === targetId;
    const details = this.navigation(request.url, isMainFrame);
    if (redirectedRequestId !== undefined) {
      return emitEvent(this, 'will-redirect', details, request.url, false, isMainFrame);
    }
    if (!isMainFrame || !this.isPageNavigating) return false;
    this.isPageNavigating = false;
    return emitEvent(this, 'will-navigate', details, request.url, false, true);
  }
}
