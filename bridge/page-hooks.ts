import type { ConsoleLevel, PlatformBridge } from './channels.model';

type HookedPage = Window & { platform: PlatformBridge } & Partial<
    Record<`__${ConsoleLevel}`, (...data: unknown[]) => void>
  >;

/**
 * Runs in the page's own JavaScript context, where it can replace the console and `window.focus`.
 * Electron transfers the function as text, so it can't use imports or outside variables.
 */
export function installPageHooks(): void {
  const page = window as unknown as HookedPage;
  const { platform } = page;
  const levels: ConsoleLevel[] = ['info', 'log', 'warn', 'error'];

  const toJson = (value: unknown): string | undefined => {
    try {
      return JSON.stringify(value);
    } catch {
      return undefined; // JSON can't contain circular or unreadable values.
    }
  };
  const toPlainText = (value: unknown): string => {
    try {
      return String(value);
    } catch {
      return `[${typeof value}]`;
    }
  };
  const toText = (value: unknown): string => {
    if (value instanceof Error) return toPlainText(value);
    return toJson(value) ?? toPlainText(value);
  };
  const convertObjectToText = (value: unknown): unknown => {
    const isObject = typeof value === 'object' && value !== null && !Array.isArray(value);
    return isObject ? toText(value) : value;
  };

  const sendToHost = (level: ConsoleLevel, data: unknown[]): void => {
    try {
      platform.console[level](...data.map(convertObjectToText));
    } catch {
      // The bridge can't transfer functions or elements, so they are converted to text.
      platform.console[level](...data.map(toText));
    }
  };

  for (const level of levels) {
    const originalMethod = console[level].bind(console);
    page[`__${level}`] = originalMethod;
    console[level] = (...data: unknown[]) => {
      originalMethod(...data);
      sendToHost(level, data);
    };
  }
  page.focus = () => platform.focus();
  page.addEventListener('error', ({ message, filename, lineno, colno, error }) =>
    sendToHost('error', ['[Window.OnError]:', message, filename, lineno, colno, error]),
  );
  page.addEventListener('unhandledrejection', ({ reason }) =>
    sendToHost('error', ['[Window.OnError]:', 'Unhandled rejection:', reason]),
  );
}
