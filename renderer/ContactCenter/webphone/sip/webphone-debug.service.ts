/*
 * Adds a console function to the window that loads the SIP logging module when it is called, not
 * when `init` runs.
 */
import { inject, Service } from '@angular/core';
import { WINDOW } from '@core/platform/window';

declare global {
  interface Window {
    /** For support: `webphone.debug()` in the browser's console logs all SIP messages. */
    webphone?: { debug(namespaces?: string | boolean): Promise<void> };
  }
}

@Service()
export class WebphoneDebugService {
  private readonly window = inject(WINDOW);

  init(): void {
    this.window.webphone = { debug };
  }
}

/**
 * Without an argument, `true` is passed on. Later calls reuse the module that was already
 * imported.
 */
async function debug(namespaces: string | boolean = true): Promise<void> {
  const { debugSip } = await import('./jssip-debug');
  debugSip(namespaces);
}
