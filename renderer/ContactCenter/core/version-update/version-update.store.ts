import { inject, Service } from '@angular/core';
import type { NewReleaseData } from '@bridge/channels.model';
import { IPC_PLATFORM } from '../platform/window';
import { BaseStore } from '../store/base-store';

export type VersionUpdateState = {
  /** Null in an ordinary browser, and until the host has responded. */
  data: {
    version: string;
    isFirstRunAfterUpdate: boolean;
    /** A release that has been downloaded and can be installed. */
    newReleaseData: NewReleaseData | null;
  } | null;
};

@Service()
export class VersionUpdateStore extends BaseStore<VersionUpdateState> {
  private readonly updater = inject(IPC_PLATFORM)?.updater;

  constructor() {
    super({ data: null, loading: true }, { name: 'version-update' });
  }

  async init(): Promise<boolean> {
    this.setLoading(true);
    await this.loadInitialState();
    this.updater?.onNewRelease((release) => this.newUpdateDownloaded(release));
    // The host may have downloaded a release before the listener was registered.
    this.updater?.requestUpdate();
    this.setLoading(false);
    return true;
  }

  async loadInitialState(): Promise<void> {
    if (!this.updater) return;
    const version = await this.updater.getVersion();
    const isFirstRunAfterUpdate = await this.updater.isFirstrunAfterUpdate(version);
    this.update({ data: { version, isFirstRunAfterUpdate, newReleaseData: null } });
  }

  newUpdateDownloaded(newReleaseData: NewReleaseData): void {
    const { data } = this.getValue();
    if (!data) {
      throw new Error('[VersionUpdateService.NewUpdateDownloaded]: State is not initialized');
    }
    this.update({ data: { ...data, newReleaseData } });
  }
}
