import { Component, computed, inject } from '@angular/core';
import { WebphoneItemQuery } from '../item-state/webphone-item.query';
import { WebphoneDialpadCollapseComponent } from './webphone-dialpad-collapse.component';
import { WebphoneDialpadScreenComponent } from './webphone-dialpad-screen.component';

/** Shows the dial pad or, while it is closed, the button that opens it. */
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
      overflow-clip-margin: 6px; /* Leaves room for the focus ring of the buttons */
    }
    /* Animate the buttons only when they replace the dial pad, not when the page has just loaded. */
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
