import { Component, signal } from '@angular/core';

@Component({
  selector: 'app-animations-demo',
  template: `
    <h2>Skelethon animations</h2>
    <h3>Linear</h3>
    <div class="demo-panel light column">
      <div class="skeleton-animation__light call-row"></div>
      <div class="skeleton-animation__light call-row"></div>
      <div class="skeleton-animation__light call-row"></div>
      <div class="skeleton-animation__light statistics"></div>
      <div class="skeleton-animation__light statistics low"></div>
    </div>
    <div class="demo-panel dark column">
      <div class="skeleton-animation__dark statistics"></div>
      <div class="skeleton-animation__dark statistics low"></div>
    </div>
    <h3>Transitions</h3>
    <button type="button" class="accent" (click)="showFadeIn.set(!showFadeIn())">
      Toggle Fade In
    </button>
    <div class="stage">
      @if (showFadeIn()) {
        <div class="demo-panel dark" animate.enter="fade-in" animate.leave="fade-out">
          <div class="skeleton-animation__dark call-row"></div>
        </div>
      }
    </div>
  `,
  styles: `
    .demo-panel {
      max-width: 1380px;
    }
    .call-row {
      width: 100%;
      height: 64px;
    }
    .statistics {
      width: 80px;
      height: 40px;
      border-radius: 4px;
    }
    .low {
      height: 16px;
    }
    .stage {
      height: 112px;
      margin-top: 16px;
    }
  `,
})
export class AnimationsDemoComponent {
  protected readonly showFadeIn = signal(false);
}
