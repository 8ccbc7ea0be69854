/*
 * Fills the inline slider with three slides: two looping videos and one block of markup with two
 * coloured circles. The page only declares the slides and their styles; it keeps no state about
 * which one is showing.
 */
import { Component } from '@angular/core';
import { ContentSlideItemComponent } from '@ui-kit/slider/content-slide-item.component';
import { InlineContentSliderComponent } from '@ui-kit/slider/inline-content-slider.component';

/**
 * Browsers block autoplay with sound until the user interacts with the page, so the videos need
 * muted as a bound property. The circles are placed from the corner of .content, which works
 * because that block is position: relative. The red one spans 360px to 400px from the left, so a
 * slide narrower than 400px can't show it whole.
 */
@Component({
  selector: 'app-inline-content-slider-demo',
  imports: [ContentSlideItemComponent, InlineContentSliderComponent],
  template: `
    <h2>Inline Content Slider Demo</h2>
    <app-inline-content-slider>
      <app-content-slide-item>
        <video #videoElement autoplay loop [muted]="true">
          <source src="assets/images/brand/call-wave.webm" type="video/webm" />
          Your browser does not support the video tag.
        </video>
      </app-content-slide-item>
      <app-content-slide-item>
        <video #videoElement autoplay loop [muted]="true">
          <source src="assets/images/brand/ringing.mov" type="video/mp4" />
          Your browser does not support the video tag.
        </video>
      </app-content-slide-item>
      <app-content-slide-item>
        <div class="content">
          <h3>Rand content</h3>
          <i class="blue"></i>
          <i class="red"></i>
        </div>
      </app-content-slide-item>
    </app-inline-content-slider>
  `,
  styles: `
    app-inline-content-slider {
      max-width: 576px;
      height: 280px;
      border-radius: 16px;
      color: var(--color-primary-100);
      background: var(--color-primary-220);
    }
    video {
      width: 100%;
    }
    .content {
      position: relative;
      height: 100%;
      padding: 24px;
    }
    i {
      position: absolute;
      width: 40px;
      height: 40px;
      border-radius: 50%;
    }
    .blue {
      top: 100px;
      left: 280px;
      background: var(--color-secondary-320);
    }
    .red {
      top: 160px;
      left: 360px;
      background: var(--color-warn-130);
    }
  `,
})
export class InlineContentSliderDemoComponent {}
