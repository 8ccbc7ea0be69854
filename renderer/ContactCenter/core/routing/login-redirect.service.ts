import { inject, Service } from '@angular/core';
import { LocationService } from '../platform/location.service';
import { StorageService } from '../platform/storage.service';
import { IPC_PLATFORM, isDesktopPlatform, WINDOW_CONFIG } from '../platform/window';
import { sleep } from '../utils/async-utils.model';

const FAILED_LOGINS_KEY = 'failed_logins';
const longestPauseInSec = 60;

/** Sends users to a login whom the page can't let in. */
@Service()
export class LoginRedirectService {
  private readonly locationService = inject(LocationService);
  private readonly storageService = inject(StorageService);
  private readonly ipcPlatform = inject(IPC_PLATFORM);
  private readonly config = inject(WINDOW_CONFIG);
  /** The page was opened by a login. */
  isAfterLogin = false;

  /**
   * The console sends a user who is still signed in there straight back. After a login that led nowhere there is
   * therefore a pause, longer each time, so that a service in trouble is not run over.
   */
  async leaveFor(url: string): Promise<void> {
    const failures = this.storageService.getItem<number>(FAILED_LOGINS_KEY, 'session') ?? 0;
    this.storageService.setItem(FAILED_LOGINS_KEY, failures + 1, 'session');
    const pauseInSec = failures && Math.min(2 ** (failures - 1), longestPauseInSec);
    // The desktop host takes its own pauses.
    if (!isDesktopPlatform(this.ipcPlatform)) await sleep(pauseInSec * 1000);
    this.locationService.goTo(url);
  }

  /**
   * For users without a right to any workplace. After a login the console would send them straight back, so they get
   * the form where somebody else can log in.
   */
  refuse(tag: string): false {
    const { loginUrl, defaultUrl } = this.config;
    const url = this.isAfterLogin ? loginUrl : defaultUrl;
    console.log(tag, url);
    void this.leaveFor(url);
    return false;
  }

  /** The user is in: the next login starts at once. */
  forgetFailures(): void {
    this.storageService.deleteItem(FAILED_LOGINS_KEY, 'session');
  }
}
