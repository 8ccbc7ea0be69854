import { spawn, type ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import { createServer, type AddressInfo } from 'node:net';
import { setTimeout as sleep } from 'node:timers/promises';
import { chromium, type Browser, type BrowserContext, type Page } from 'playwright-core';
import type { DesktopAct, DesktopState } from './control-server.ts';

async function findFreePort(): Promise<number> {
  const server = createServer().listen(0, '127.0.0.1');
  await once(server, 'listening');
  const { port } = server.address() as AddressInfo;
  server.close();
  return port;
}

/**
 * Simulates actions by the user and the operating system in an application that runs in another
 * process.
 */
class Desktop {
  private readonly address: string;

  constructor(port: number) {
    this.address = `http://127.0.0.1:${port}`;
  }

  async read(): Promise<DesktopState> {
    const response = await fetch(this.address);
    return response.json();
  }

  /** Simulates an action. `value` is its argument, such as the label of the menu item to click. */
  async act(name: DesktopAct, value = ''): Promise<void> {
    const response = await fetch(`${this.address}/${name}`, { method: 'POST', body: value });
    if (!response.ok) throw new Error(await response.text());
  }
}

/**
 * Leaves a dialog open, so that the host can answer it. Without a listener, Playwright would
 * dismiss it.
 */
const leaveDialogOpen = (): void => undefined;

/**
 * An application that a test has started in a separate process, on Chromium instead of Electron.
 * The test can control its pages, and simulate clicks outside them, such as on the tray icon.
 */
export class StartedApplication {
  readonly desktop: Desktop;
  /** Everything that the process has written to its standard output and error output. */
  log = '';
  /** Resolves with the exit code when the process has ended. */
  readonly ended: Promise<number | null>;
  private readonly process: ChildProcess;
  private browser: Browser | undefined;

  private constructor(commandLine: string[], port: number) {
    this.desktop = new Desktop(port);
    this.process = spawn(process.execPath, commandLine, {
      env: { ...process.env, BREVANE_DESKTOP_PORT: String(port) },
      stdio: ['ignore', 'pipe', 'pipe'],
    });
    for (const output of [this.process.stdout, this.process.stderr]) {
      output?.setEncoding('utf8').on('data', (text: string) => (this.log += text));
    }
    this.ended = new Promise((resolve) => this.process.on('exit', resolve));
  }

  /** Starts the application. `commandLine` contains the host's script and its arguments. */
  static async start(...commandLine: string[]): Promise<StartedApplication> {
    return new StartedApplication(commandLine, await findFreePort());
  }

  /** Waits for a matching page and returns the newest one. */
  async findPage(isWanted: (url: string) => boolean): Promise<Page> {
    for (;;) {
      const context = await this.connect();
      const page = context?.pages().findLast((candidate) => isWanted(candidate.url()));
      if (page) return page;
      await sleep(50);
    }
  }

  /** Kills the process, even if a page has unsaved changes. */
  async end(): Promise<void> {
    this.process.kill('SIGKILL'); // The browser then quits too.
    await this.ended;
    await this.browser?.close();
  }

  private async connect(): Promise<BrowserContext | undefined> {
    if (!this.browser?.isConnected()) {
      const port = await this.desktop.read().then(
        ({ debuggingPort }) => debuggingPort,
        () => null, // The process has not opened its port yet.
      );
      if (port === null) return undefined;
      this.browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`);
      this.browser.contexts()[0]?.on('dialog', leaveDialogOpen);
    }
    return this.browser.contexts()[0];
  }
}
