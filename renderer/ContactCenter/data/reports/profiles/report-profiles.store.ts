import { Service } from '@angular/core';
import { BaseEntityStore } from '@core/store/base-entity-store';
import type { ReportProfile } from '../report-profile.model';

/** All reports: first the two logs, then the analyses in the order of the profiles file. */
@Service()
export class ReportProfilesStore extends BaseEntityStore<ReportProfile> {
  constructor() {
    super({}, { name: 'report-profiles', idKey: 'id' });
  }
}
