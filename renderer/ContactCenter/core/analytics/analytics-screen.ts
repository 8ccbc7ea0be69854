import { Service } from '@angular/core';

/** The name of the current screen, which shared components add to their events. Each screen sets it. */
@Service()
export class AnalyticsScreen {
  value = '';
}
