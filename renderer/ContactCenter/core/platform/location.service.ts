import { inject, Service } from '@angular/core';
import { IPC_PLATFORM, isDesktopPlatform, WINDOW } from './window';

/** Reloads or leaves the page. Tests replace this service, so that they stay on their page. */
@Service()
export class LocationService {
  private readonly window = inject(WINDOW);
  private readonly ipcPlatform = inject(IPC_PLATFORM);

  reload(): void {
    if (isDesktopPlatform(this.ipcPlatform)) this.ipcPlatform.reload();
    else this.window.location.reload();
  }

  goTo(url: string): void {
    this.window.location.assign(url);
  }
}
