import { Service } from '@angular/core';
import { BaseEntityStore } from '@core/store/base-entity-store';
import type { ReportProfile } from '../report-profile.model';

/** The reports that the user may see: both logs, then the analyses in the order of their file. */
@Service()
export class ReportProfilesStore extends BaseEntityStore<ReportProfile> {
  constructor() {
    super({}, { name: 'report-profiles', idKey: 'id' });
  }
}
