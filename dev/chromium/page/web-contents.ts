import type { WebContents as ElectronWebContents } from 'electron';
import { EventEmitter } from 'node:events';
import type { ChromiumWindow } from '../browser/chromium.ts';
import {
  DisconnectedError,
  ignoreDisconnection,
  type DevToolsSession,
} from '../browser/devtools.ts';
import { hasPerson } from '../desktop.ts';
import { emitEvent } from '../events.ts';
import { questions } from '../system/dialog.ts';
import type { BridgeMessage, HostMessage } from './bridge-script.ts';
import { ipcMain } from './ipc-main.ts';
import { PageNavigation } from './page-navigation.ts';
import { PageRequests } from './page-requests.ts';
import { pageBinding, pageReceiver, pageSource, type PageReport } from './page-script.ts';
import type { Session } from './session.ts';
import { createValueCodec } from './value-codec.ts';

type WindowOpenHandler = Parameters<ElectronWebContents['setWindowOpenHandler']>[0];

const { encode, decode } = createValueCodec();

/**
 * Data and callbacks from the window that contains the page. The callbacks still work after the
 * host has removed all listeners from the page.
 */
type PageOwner = {
  session: Session;
  bridgeScript: string | undefined;
  onEnd: () => void;
  /** Called when the page's `beforeunload` handler has kept the page open. */
  onStay: () => void;
  onTitle: (title: string) => void;
};

type Served =
  | 'id'
  | 'send'
  | 'loadURL'
  | 'reload'
  | 'getURL'
  | 'getTitle'
  | 'isDestroyed'
  | 'executeJavaScript'
  | 'setWindowOpenHandler';

export class WebContents extends EventEmitter implements Pick<ElectronWebContents, Served> {
  private static lastId = 0;

  readonly id = ++WebContents.lastId;
  readonly session: Session;
  private readonly navigation = new PageNavigation(this);
  readonly mainFrame = this.navigation.mainFrame;
  private readonly owner: PageOwner;
  private readonly window: Promise<ChromiumWindow>;
  private windowOpenHandler: WindowOpenHandler = () => ({ action: 'deny' });
  private title = '';
  private hasEnded = false;
  /** Resolves when Chromium has handled the response to the page's `beforeunload` question. */
  private unloadAnswered: Promise<void> = Promise.resolve();

  constructor(window: Promise<ChromiumWindow>, owner: PageOwner) {
    super();
    this.owner = owner;
    this.session = owner.session;
    this.window = window.then(async (opened) => {
      await this.attach(opened);
      return opened;
    });
    this.window.catch(() => this.end()); // The next command to the page throws the error.
  }

  getURL(): string {
    return this.mainFrame.url;
  }
  getTitle(): string {
    return this.title;
  }
  setTitle(title: string): void {
    const expression = `document.title = ${JSON.stringify(title)}`;
    this.command((page) => page.send('Runtime.evaluate', { expression }));
  }
  isDestroyed(): boolean {
    return this.hasEnded;
  }
  setWindowOpenHandler(handler: WindowOpenHandler): void {
    this.windowOpenHandler = handler;
  }

  async loadURL(url: string): Promise<void> {
    const { page } = await this.window;
    await this.navigation.navigate(page, url);
  }
  reload(): void {
    this.command((page) => this.navigation.reload(page));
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
    if (!exceptionDetails) return result.value;
    throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
  }

  /** Closes the page, unless its `beforeunload` handler keeps it. */
  close(): void {
    this.command(async (page, { browser, targetId }) => {
      await this.unloadAnswered; // Chromium ignores the command while the question is open.
      await page.send('Page.close').catch((error: unknown) => {
        if (error instanceof DisconnectedError) throw error;
        // A page that failed to load has no `beforeunload` handler.
        return browser.send('Target.closeTarget', { targetId });
      });
    });
  }
  /** Closes the page without running its `beforeunload` handler. */
  destroy(): void {
    this.command((_, { browser, targetId }) => browser.send('Target.closeTarget', { targetId }));
    this.end();
  }

  private end(): void {
    if (this.hasEnded) return;
    this.hasEnded = true;
    this.navigation.abortLoad();
    this.emit('destroyed');
    this.owner.onEnd();
  }

  private command(run: (page: DevToolsSession, window: ChromiumWindow) => Promise<unknown>): void {
    this.window.then((window) => run(window.page, window)).catch(ignoreDisconnection);
  }

  private post(message: HostMessage): void {
    const text = JSON.stringify(encode(message));
    const expression = `globalThis.${pageReceiver}?.(${text})`;
    this.command((page) => page.send('Runtime.evaluate', { expression }));
  }

  private async receive(message: BridgeMessage | PageReport): Promise<void> {
    if ('newWindow' in message) {
      const details = { url: message.newWindow, disposition: 'new-window' };
      this.windowOpenHandler(details as Parameters<WindowOpenHandler>[0]);
      return;
    }
    if ('title' in message) {
      this.title = message.title;
      this.owner.onTitle(message.title);
      return;
    }
    const answer = await ipcMain.receive(message, { sender: this, senderFrame: this.mainFrame });
    if (answer) this.post(answer);
  }

  private async attach({ page, targetId }: ChromiumWindow): Promise<void> {
    this.navigation.follow(page, targetId);
    const requests = new PageRequests(page, this.session, this.navigation);
    page.on('Fetch.requestPaused', (paused) => this.command(() => requests.handle(paused)));
    page.on('Runtime.bindingCalled', ({ name, payload }) => {
      if (name === pageBinding) void this.receive(decode(payload) as BridgeMessage | PageReport);
    });
    page.on('Page.javascriptDialogOpening', ({ type }) => {
      if (type === 'beforeunload') this.answerUnload();
    });
    page.on('Inspector.targetCrashed', () =>
      emitEvent(this, 'render-process-gone', {}, { reason: 'crashed', exitCode: 1 }),
    );
    page.on('close', () => this.end());

    const source = pageSource(this.owner.bridgeScript);
    await Promise.all([
      page.send('Page.enable'),
      page.send('Runtime.enable'), // Otherwise, calls of the binding are not reported.
      page.send('Runtime.addBinding', { name: pageBinding }),
      page.send('Page.addScriptToEvaluateOnNewDocument', { source }),
      page.send('Fetch.enable', {
        patterns: [{ urlPattern: '*' }, { resourceType: 'Document', requestStage: 'Response' }],
      }),
    ]);
  }

  /** Called when the page's `beforeunload` handler wants to keep the page open. The host can overrule it. */
  private answerUnload(): void {
    const asked = questions.length;
    const accept = emitEvent(this, 'will-prevent-unload');
    if (!accept) this.owner.onStay();
    // The host's dialog would block the process, so nobody could answer it. Chromium's own dialog
    // stays open instead, so that the user can decide.
    if (hasPerson && questions.length > asked) return;
    const answer = async ({ page }: ChromiumWindow) => {
      await page.send('Page.handleJavaScriptDialog', { accept });
      // Waits for the page's `beforeunload` handler, because the page
      // evaluates this only after that.
      await page.send('Runtime.evaluate', { expression: '' });
    };
    this.unloadAnswered = this.window.then(answer).catch(ignoreDisconnection);
  }
}
