import { Component, computed, inject } from '@angular/core';
import { WebphoneItemQuery } from '../item-state/webphone-item.query';
import { WebphoneDialpadCollapseComponent } from './webphone-dialpad-collapse.component';
import { WebphoneDialpadScreenComponent } from './webphone-dialpad-screen.component';

/** The dial pad, or the bar that opens it. */
@Component({
  selector: 'app-webphone-dialpad',
  imports: [WebphoneDialpadCollapseComponent, WebphoneDialpadScreenComponent],
  template: `
    @if (isOpen()) {
      <app-webphone-dialpad-screen animate.leave="fold" />
    } @else {
      <app-webphone-dialpad-collapse animate.leave="fold" />
    }
  `,
  styles: `
    :host {
      display: block;
      flex: 0 0 auto;
      max-height: 420px;
      interpolate-size: allow-keywords;
    }
    :host > * {
      display: block;
      overflow: clip;
      overflow-clip-margin: 6px; /* for the focus ring of its buttons */
    }
    /* Only where it takes the place of the dial pad: at the start it is as high as the skeleton. */
    :host:has(> app-webphone-dialpad-screen.fold) > app-webphone-dialpad-collapse {
      animation: unfold 0.5s ease;
    }
    .fold {
      animation: fold 0.5s ease forwards;
    }
    @keyframes unfold {
      from {
        height: 0;
        opacity: 0;
      }
    }
    @keyframes fold {
      to {
        height: 0;
        opacity: 0;
      }
    }
  `,
})
export class WebphoneDialpadComponent {
  private readonly webphoneItemQuery = inject(WebphoneItemQuery);

  protected readonly isOpen = computed(
    () => this.webphoneItemQuery.item().dialpadState === 'large',
  );
}
