/*
 * Draws fixed shapes with the shared skeleton animation class, without inputs or state.
 */
import { Component } from '@angular/core';

/**
 * Loading placeholder for the details of a campaign call. It has a title, a line, two tabs and
 * three blocks. Two is also the highest number of tabs that WebphoneCampaignComponent shows.
 */
@Component({
  selector: 'app-webphone-campaign-skeleton',
  template: `
    <span class="title skeleton-animation__dark"></span>
    <span class="line skeleton-animation__dark"></span>
    <div class="tabs">
      <span class="tab skeleton-animation__dark"></span>
      <span class="tab skeleton-animation__dark"></span>
    </div>
    @for (block of [1, 2, 3]; track block) {
      <span class="block skeleton-animation__dark"></span>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      gap: 16px;
    }
    .title {
      width: 60%;
      height: 28px;
    }
    .line {
      width: 80%;
      height: 20px;
    }
    .tabs {
      display: flex;
      gap: 8px;
    }
    .tab {
      width: 96px;
      height: 32px;
    }
    .block {
      height: 40px;
    }
  `,
})
export class WebphoneCampaignSkeletonComponent {}
