import { inject, Service } from '@angular/core';
import { IPC_PLATFORM, isDesktopPlatform, WINDOW } from './window';

/** Moves the page's window. Tests bring their own, since a page can't survive it. */
@Service()
export class LocationService {
  private readonly window = inject(WINDOW);
  private readonly ipcPlatform = inject(IPC_PLATFORM);

  reload(): void {
    if (isDesktopPlatform(this.ipcPlatform)) this.ipcPlatform.reload();
    else this.window.location.reload();
  }

  /** Leaves the page, for example to log in again. */
  goTo(url: string): void {
    this.window.location.assign(url);
  }
}
