import {
  Component,
  contentChildren,
  DestroyRef,
  type ElementRef,
  inject,
  type TemplateRef,
  viewChild,
} from '@angular/core';

/**
 * A slide in `app-inline-content-slider`. Mark its videos with `#videoElement`, so that they stop
 * when the slide is destroyed.
 */
@Component({
  selector: 'app-content-slide-item',
  template: `<ng-template #content><ng-content /></ng-template>`,
})
export class ContentSlideItemComponent {
  readonly content = viewChild.required<TemplateRef<unknown>>('content');
  private readonly videoElements = contentChildren<ElementRef<HTMLVideoElement>>('videoElement', {
    descendants: true,
  });

  constructor() {
    inject(DestroyRef).onDestroy(() => {
      for (const { nativeElement } of this.videoElements()) unloadVideo(nativeElement);
    });
  }
}

/** Stops a video and its download. Otherwise the browser may continue to load a removed video. */
function unloadVideo(video: HTMLVideoElement): void {
  video.pause();
  video.currentTime = 0;
  for (const source of video.querySelectorAll('source')) source.src = '';
  video.load();
  video.remove();
}
