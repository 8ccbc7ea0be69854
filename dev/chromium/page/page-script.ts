import { startBridge } from './bridge-script.ts';
import { createValueCodec } from './value-codec.ts';

/** Tells the host that the page wants to open a new window or has changed its title. */
export type PageReport = { newWindow: string } | { title: string };

export const pageBinding = 'sendToDesktopHost';
export const pageReceiver = 'receiveFromDesktopHost';

/**
 * Intercepts `window.open` and links that open new windows. Otherwise, Chromium would open each
 * window before the host could refuse it.
 */
function reportNewWindows(report: (message: PageReport) => void): void {
  window.open = (address = '') => {
    report({ newWindow: new URL(address, document.baseURI).href });
    return null;
  };
  window.addEventListener('click', (event) => {
    const link = event.composedPath().find((node) => node instanceof HTMLAnchorElement);
    if (link?.target !== '_blank' || event.defaultPrevented) return;
    event.preventDefault();
    window.open(link.href);
  });
}

function reportTitle(report: (message: PageReport) => void): void {
  let title = '';
  const reportChangedTitle = () => {
    if (document.title === title) return;
    title = document.title;
    report({ title });
  };
  window.addEventListener('DOMContentLoaded', () => {
    reportChangedTitle();
    const changes = { childList: true, subtree: true, characterData: true };
    new MutationObserver(reportChangedTitle).observe(document.head, changes);
  });
}

/**
 * Returns the script that runs first in every frame. Only the main frame gets the host's bridge
 * script. The script contains the source code of functions such as `reportTitle`, so these
 * functions can't use imports or outer variables.
 */
export function createPageScript(bridgeScript = ''): string {
  const runBridgeScript = `(require, module, exports, window, globalThis, console) => {${bridgeScript}\n}`;
  return `{
    const sendText = window.${pageBinding};
    delete window.${pageBinding};
    const codec = (${createValueCodec})();
    const sendToHost = (message) => sendText(codec.encode(message));
    (${reportNewWindows})(sendToHost);
    const isMainFrame = window.top === window;
    if (isMainFrame) {
      (${reportTitle})(sendToHost);
      const receive = (${startBridge})(sendToHost, ${runBridgeScript});
      Object.defineProperty(window, '${pageReceiver}', { value: (text) => receive(codec.decode(text)) });
    }
  }`;
}
