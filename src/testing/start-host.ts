import { vi } from 'vitest';
import type * as ElectronFake from './electron';
import '../main/app.module'; // Loaded here, because this slow import could make a test time out.

export type Host = {
  electron: typeof ElectronFake;
  main: () => ElectronFake.BrowserWindow | undefined;
  login: () => ElectronFake.BrowserWindow | undefined;
  loading: () => ElectronFake.BrowserWindow | undefined;
  /** Delivers a message from the main page. Returns the response to a request. */
  receive: (channel: string, ...payload: unknown[]) => Promise<unknown>;
  /** Starts a navigation of a window's page. Returns true if the host has cancelled it. */
  navigate: (window: ElectronFake.BrowserWindow | undefined, address: string) => Promise<boolean>;
  settle: (milliseconds?: number) => Promise<void>;
};

/** Starts a separate host for one test, with fake timers and a silent console. */
export async function startHost(...args: string[]): Promise<Host> {
  vi.useFakeTimers();
  for (const level of ['log', 'info', 'warn', 'error'] as const) {
    vi.spyOn(console, level).mockImplementation(() => undefined);
  }
  vi.spyOn(process, 'argv', 'get').mockReturnValue(['/opt/brevane/brevane', ...args]);
  vi.resetModules();
  const electron = await import('./electron');
  const { AppModule } = await import('../main/app.module');
  await new AppModule().init('');

  const settle = async (milliseconds = 0) => {
    await vi.advanceTimersByTimeAsync(milliseconds);
  };
  const main = () => electron.BrowserWindow.of('persist:brevane');
  await settle();
  return {
    electron,
    main,
    login: () => electron.BrowserWindow.of('persist:auth'),
    loading: () => electron.BrowserWindow.of('loading'),
    receive: async (channel, ...payload) => {
      const window = main();
      const answer = window && electron.ipcMain.receive(window, channel, ...payload);
      await settle();
      return answer;
    },
    navigate: async (window, address) => {
      const isCancelled = window?.webContents.navigate('will-navigate', address) ?? false;
      await settle();
      return isCancelled;
    },
    settle,
  };
}
