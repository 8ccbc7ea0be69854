import { DOCUMENT, inject, InjectionToken } from '@angular/core';
import type { PlatformBridge } from '@bridge/channels.model';
import type { WindowConfig } from '@bridge/window-config.model';
import { assertDefined } from '../utils/value-utils.model';

declare global {
  interface Window {
    /** Set by `app.config`. */
    readonly config?: WindowConfig;
    /** Set by `index.html`. */
    readonly BUILD_ID?: string;
    /** Set by the desktop host's bridge script. */
    readonly platform?: PlatformBridge;
  }
}

export type PageWindow = Window & typeof globalThis;

export const WINDOW = new InjectionToken<PageWindow>('window', {
  factory: () => assertDefined(inject(DOCUMENT).defaultView, 'The page has no window'),
});

/** The deployment's configuration, such as URLs and expiration times. */
export const WINDOW_CONFIG = new InjectionToken<WindowConfig>('window.config', {
  factory: () => assertDefined(inject(WINDOW).config, 'app.config is not loaded'),
});

/** The bridge to the desktop host. Null in an ordinary browser. */
export const IPC_PLATFORM = new InjectionToken<PlatformBridge | null>('ipc.platform', {
  factory: () => inject(WINDOW).platform ?? null,
});

export const isDesktopPlatform = (platform: PlatformBridge | null): platform is PlatformBridge =>
  platform?.type === 'Desktop';
