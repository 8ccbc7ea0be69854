import { Component } from '@angular/core';

@Component({
  selector: 'app-webphone-display-skeleton',
  template: `
    @for (row of [1, 2, 3]; track row) {
      <div>
        <span class="avatar skeleton-animation__dark"></span>
        <span class="name skeleton-animation__dark"></span>
      </div>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      gap: 8px;
    }
    div {
      display: flex;
      gap: 16px;
      align-items: center;
      padding: 8px;
    }
    .avatar {
      flex-shrink: 0;
      width: 48px;
      height: 48px;
      border-radius: 50%;
    }
    .name {
      flex: 1;
      height: 16px;
    }
  `,
})
export class WebphoneDisplaySkeletonComponent {}
