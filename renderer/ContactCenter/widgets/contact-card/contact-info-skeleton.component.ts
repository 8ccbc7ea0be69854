/*
 * Draws placeholder shapes for a contact card: a round avatar beside a name bar, then seven bars
 * with fixed widths. It takes no inputs and keeps no state. The mask fades the column out below
 * 40% of its height, and bars that don't fit are cut off instead of scrolling.
 */
import { Component } from '@angular/core';

/**
 * The loop tracks by index because 70% occurs three times and can't be a unique key.
 */
@Component({
  selector: 'app-contact-info-skeleton',
  template: `
    <div class="head">
      <span class="avatar skeleton-animation__light"></span>
      <span class="name skeleton-animation__light"></span>
    </div>
    @for (width of ['40%', '70%', '70%', '70%', '30%', '60%', '100%']; track $index) {
      <span class="line skeleton-animation__light" [style.width]="width"></span>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      gap: 12px;
      overflow: hidden;
      height: 100%;
      padding: 0 16px;
      mask: linear-gradient(black 40%, transparent);
    }
    .head {
      display: flex;
      gap: 16px;
      align-items: center;
      padding-bottom: 12px;
    }
    .avatar {
      flex-shrink: 0;
      width: 96px;
      height: 96px;
      border-radius: 50%;
    }
    .name {
      width: 50%;
      height: 24px;
    }
    .line {
      flex-shrink: 0;
      height: 16px;

      &:last-child {
        height: 72px;
      }
    }
    @media (max-width: 1600px) {
      .avatar {
        width: 64px;
        height: 64px;
      }
    }
  `,
})
export class ContactInfoSkeletonComponent {}
