import type { ConsoleLevel, PlatformBridge } from './channels.model';

type HookedPage = Window & { platform: PlatformBridge } & Partial<
    Record<`__${ConsoleLevel}`, (...data: unknown[]) => void>
  >;

/**
 * Runs in the page's own JavaScript context, where it can replace the console and `window.focus`. The
 * function is transferred as text, so it can't use imports or variables from outside.
 */
export function installPageHooks(): void {
  const page = window as unknown as HookedPage;
  const { platform } = page;
  const levels: ConsoleLevel[] = ['info', 'log', 'warn', 'error'];

  const toText = (value: unknown): string => {
    for (const write of value instanceof Error ? [String] : [JSON.stringify, String]) {
      try {
        return write(value) ?? String(value);
      } catch {
        // JSON can't contain circular or unreadable values, so the loop continues with `String`.
      }
    }
    return `[${typeof value}]`;
  };
  const toSendable = (value: unknown): unknown =>
    typeof value === 'object' && value !== null && !Array.isArray(value) ? toText(value) : value;

  const send = (level: ConsoleLevel, data: unknown[]): void => {
    try {
      platform.console[level](...data.map(toSendable));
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
      send(level, data);
    };
  }
  page.focus = () => platform.focus();
  page.addEventListener('error', ({ message, filename, lineno, colno, error }) =>
    send('error', ['[Window.OnError]:', message, filename, lineno, colno, error]),
  );
  page.addEventListener('unhandledrejection', ({ reason }) =>
    send('error', ['[Window.OnError]:', 'Unhandled rejection:', reason]),
  );
}
