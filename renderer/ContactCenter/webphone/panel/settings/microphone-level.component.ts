import { Component, computed, DestroyRef, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { countLitBars } from './microphone-level.model';
import { WebphoneSettingsAnalyserService } from './webphone-settings-analyser.service';

/**
 * Shows how loud the chosen microphone is. This is a separate component, so that the frequent level
 * changes don't update the settings around it.
 */
@Component({
  selector: 'app-webphone-microphone-level',
  template: `
    @for (isLit of bars(); track $index) {
      <span [class.lit]="isLit"></span>
    }
  `,
  styles: `
    :host {
      display: flex;
      gap: 4px;
      height: 6px;
    }
    span {
      flex: 1;
      border-radius: 2px;
      background: var(--border);
    }
    .lit {
      background: var(--action);
    }
  `,
  host: { 'aria-hidden': 'true' },
  providers: [WebphoneSettingsAnalyserService],
})
export class MicrophoneLevelComponent {
  readonly indicatorCount = input.required<number>();

  private readonly analyser = inject(WebphoneSettingsAnalyserService);
  private readonly level = toSignal(this.analyser.$volumeChanged);
  private readonly litCount = computed(() => {
    const level = this.level();
    return level ? countLitBars(level, this.indicatorCount()) : 0;
  });
  protected readonly bars = computed(() =>
    Array.from({ length: this.indicatorCount() }, (_, place) => place < this.litCount()),
  );

  constructor() {
    this.analyser.onInit().catch((error: unknown) => {
      // Microphone access was refused, or there is no microphone. The bars stay dark, but the other
      // settings still work.
      console.error('[WebphoneSettingsMenuComponent]:', error);
    });
    inject(DestroyRef).onDestroy(() => void this.analyser.onDestroy());
  }
}
