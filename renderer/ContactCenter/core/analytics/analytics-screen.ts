import { Service } from '@angular/core';

/** The screen that the user is on. Screens set it when they open; shared components send it with their events. */
@Service()
export class AnalyticsScreen {
  value = '';
}
