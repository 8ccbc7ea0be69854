import { Service } from '@angular/core';

/**
 * Each screen sets `value` to its own name. Shared components add this name to their analytics
 * events.
 */
@Service()
export class AnalyticsScreen {
  value = '';
}
