/*
 * Exposes the version state for reading, and gives the base class a callback that fills the store
 * and then reports an update that has just finished.
 */
import { inject, Service } from '@angular/core';
import { BaseQuery } from '../store/base-query';
import { VersionUpdateService } from './version-update.service';
import { VersionUpdateStore, type VersionUpdateState } from './version-update.store';

@Service()
export class VersionUpdateQuery extends BaseQuery<VersionUpdateState> {
  readonly hasNewRelease$ = this.select(({ data }) => Boolean(data?.newReleaseData));

  constructor() {
    const versionUpdateStore = inject(VersionUpdateStore);
    const versionUpdateService = inject(VersionUpdateService);
    super(versionUpdateStore, async () => {
      await versionUpdateStore.init();
      // Read after `init`, because `data` is null until the host's answers are stored. Without a
      // host it stays null and no toast appears.
      const { data } = versionUpdateStore.getValue();
      if (data?.isFirstRunAfterUpdate) versionUpdateService.versionIsUpdated();
      return true;
    });
  }
}
