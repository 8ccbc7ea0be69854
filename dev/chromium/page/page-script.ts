import { startBridge } from './bridge-script.ts';
import { createValueCodec } from './value-codec.ts';

/** A new window or title that the page requests. */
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
 * script. The functions are passed as text, so they can't use anything from outside themselves.
 */
export function createPageScript(bridgeScript = ''): string {
  const runScript = `(require, module, exports, window, globalThis, console) => {${bridgeScript}\n}`;
  return `{
    const post = window.${pageBinding};
    delete window.${pageBinding};
    const codec = (${createValueCodec})();
    const send = (message) => post(codec.encode(message));
    (${reportNewWindows})(send);
    if (window.top === window) {
      (${reportTitle})(send);
      const receive = (${startBridge})(send, ${runScript});
      Object.defineProperty(window, '${pageReceiver}', { value: (text) => receive(codec.decode(text)) });
    }
  }`;
}
