import { Component, ElementRef, inject, input, type OnChanges, signal } from '@angular/core';
import { GrowDirective } from '@ui-kit/animations/grow.directive';
import { IconDangerComponent } from '@ui-kit/icons/icons.component';

/** An error message under a field. Its height is animated when the text changes. */
@Component({
  selector: 'app-input-error',
  imports: [GrowDirective, IconDangerComponent],
  template: `
    <p [appGrow]="text()" [startHeight]="previousHeight()">
      <app-icon-danger class="icon--16px" />{{ text() }}
    </p>
  `,
  styles: `
    :host {
      display: block;
    }
    p {
      display: flex;
      gap: 4px;
      overflow: hidden;
      padding-top: 4px;
      color: var(--text-error);
      fill: currentColor;
      font: italic var(--text-small);
    }
    :host(.end) p {
      justify-content: flex-end;
    }
  `,
  host: { '[class.end]': `alignment() === 'end'`, role: 'alert' },
})
export class InputErrorComponent implements OnChanges {
  readonly text = input('');
  readonly alignment = input<'start' | 'end'>('start');

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly previousHeight = signal(0);

  /** Measures the old text, because the height is animated from the old text to the new one. */
  ngOnChanges(): void {
    this.previousHeight.set(this.element.clientHeight);
  }
}
