import type { WebContents as ElectronWebContents } from 'electron';
import { EventEmitter } from 'node:events';
import type { ChromiumWindow } from '../browser/chromium.ts';
import {
  DisconnectedError,
  ignoreDisconnection,
  type DevToolsSession,
} from '../browser/devtools.ts';
import { isUsedByPerson } from '../desktop.ts';
import { emitEvent } from '../events.ts';
import { questions } from '../system/dialog.ts';
import type { BridgeMessage, HostMessage } from './bridge-script.ts';
import { ipcMain } from './ipc-main.ts';
import { PageNavigation } from './page-navigation.ts';
import { PageRequests } from './page-requests.ts';
import { pageBinding, pageReceiver, createPageScript, type PageReport } from './page-script.ts';
import type { Session } from './session.ts';
import { createValueCodec } from './value-codec.ts';

type WindowOpenHandler = Parameters<ElectronWebContents['setWindowOpenHandler']>[0];

const { encode, decode } = createValueCodec();

/**
 * The window that contains the page. It gets callbacks instead of events, because the host may
 * remove all event listeners.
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

/** Waits until the page's running scripts, such as its `beforeunload` handler, have ended. */
async function waitForScripts(page: DevToolsSession): Promise<void> {
  await page.send('Runtime.evaluate', { expression: '' });
}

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
  /** Resolves when Chromium has closed the dialog of the page's `beforeunload` handler. */
  private unloadDialogClosed: Promise<void> = Promise.resolve();

  constructor(window: Promise<ChromiumWindow>, owner: PageOwner) {
    super();
    this.owner = owner;
    this.session = owner.session;
    this.window = window.then(async (opened) => {
      await this.initializePage(opened);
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
    this.runCommand((page) => page.send('Runtime.evaluate', { expression }));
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
    this.runCommand((page) => this.navigation.reload(page));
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

  /** Closes the page, unless its `beforeunload` handler keeps it open. */
  close(): void {
    this.runCommand(async (page, { browser, targetId }) => {
      await this.unloadDialogClosed; // While the dialog is open, Chromium ignores `Page.close`.
      const closeErrorPage = (error: unknown) => {
        if (error instanceof DisconnectedError) throw error;
        return browser.send('Target.closeTarget', { targetId });
      };
      // `Page.close` fails if the page failed to load.
      await page.send('Page.close').catch(closeErrorPage);
    });
  }
  /** Closes the page without running its `beforeunload` handler. */
  destroy(): void {
    this.runCommand((_, { browser, targetId }) => browser.send('Target.closeTarget', { targetId }));
    this.end();
  }

  private end(): void {
    if (this.hasEnded) return;
    this.hasEnded = true;
    this.navigation.abortHostLoad();
    this.emit('destroyed');
    this.owner.onEnd();
  }

  private runCommand(
    run: (page: DevToolsSession, window: ChromiumWindow) => Promise<unknown>,
  ): void {
    this.window.then((window) => run(window.page, window)).catch(ignoreDisconnection);
  }

  private post(message: HostMessage): void {
    const text = JSON.stringify(encode(message));
    const expression = `globalThis.${pageReceiver}?.(${text})`;
    this.runCommand((page) => page.send('Runtime.evaluate', { expression }));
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

  private async initializePage({ page, targetId }: ChromiumWindow): Promise<void> {
    this.navigation.trackNavigations(page, targetId);
    const requests = new PageRequests(page, this.session, this.navigation);
    page.on('Fetch.requestPaused', (paused) => this.runCommand(() => requests.handle(paused)));
    page.on('Runtime.bindingCalled', ({ name, payload }) => {
      if (name === pageBinding) void this.receive(decode(payload) as BridgeMessage | PageReport);
    });
    page.on('Page.javascriptDialogOpening', ({ type }) => {
      if (type === 'beforeunload') this.answerUnloadDialog();
    });
    page.on('Inspector.targetCrashed', () =>
      emitEvent(this, 'render-process-gone', {}, { reason: 'crashed', exitCode: 1 }),
    );
    page.on('close', () => this.end());

    const source = createPageScript(this.owner.bridgeScript);
    await Promise.all([
      page.send('Page.enable'),
      page.send('Runtime.enable'), // Makes Chromium report calls to the binding.
      page.send('Runtime.addBinding', { name: pageBinding }),
      page.send('Page.addScriptToEvaluateOnNewDocument', { source }),
      page.send('Fetch.enable', {
        patterns: [{ urlPattern: '*' }, { resourceType: 'Document', requestStage: 'Response' }],
      }),
    ]);
  }

  /**
   * Called when the page's `beforeunload` handler wants to keep the page open. The host decides
   * whether the page closes anyway.
   */
  private answerUnloadDialog(): void {
    const questionCountBefore = questions.length;
    const mayPageClose = emitEvent(this, 'will-prevent-unload');
    if (!mayPageClose) this.owner.onStay();
    const hasHostAskedUser = questions.length > questionCountBefore;
    // The host's question is only simulated and never appears on the screen. If a person is using
    // the application, Chromium's own dialog asks them instead.
    const isChromiumAskingUser = isUsedByPerson && hasHostAskedUser;
    if (isChromiumAskingUser) return;
    const closeDialog = async ({ page }: ChromiumWindow) => {
      await page.send('Page.handleJavaScriptDialog', { accept: mayPageClose });
      await waitForScripts(page);
    };
    this.unloadDialogClosed = this.window.then(closeDialog).catch(ignoreDisconnection);
  }
}
