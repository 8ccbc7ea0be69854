/*
 * Shows a notice with an icon for its kind, and marks the host as `multiline` when the text wraps.
 * After the first render it reads the line height once, and then compares it with the text's
 * height at each observed resize until the component is destroyed.
 */
import {
  afterNextRender,
  Component,
  DestroyRef,
  type ElementRef,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';

import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { ToastKind } from '@core/toasts/toast.model';
import { observeResize } from '@core/utils/stream-operators.model';
import {
  IconCheckComponent,
  IconDangerComponent,
  IconInfoComponent,
  IconWarningComponent,
} from '@ui-kit/icons/icons.component';

/** A notice within the content of a page. */
@Component({
  selector: 'app-local-notification',
  imports: [IconCheckComponent, IconDangerComponent, IconInfoComponent, IconWarningComponent],
  template: `
    @switch (kind()) {
      @case ('warning') {
        <app-icon-warning class="icon--16px" />
      }
      @case ('error') {
        <app-icon-danger class="icon--16px" />
      }
      @case ('success') {
        <app-icon-check class="icon--16px" />
      }
      @default {
        <app-icon-info class="icon--16px" />
      }
    }
    <!-- Angular removes scripts and other unsafe HTML. -->
    <div #text [innerHTML]="content()"></div>
  `,
  styleUrl: './local-notification.component.scss',
  host: { '[class]': 'kind()', '[class.multiline]': 'isMultiline()' },
})
export class LocalNotificationComponent {
  readonly kind = input<ToastKind>('neutral');
  /** Can contain HTML. */
  readonly content = input('');

  private readonly text = viewChild.required<ElementRef<HTMLElement>>('text');
  protected readonly isMultiline = signal(false);

  constructor() {
    // Injected here because `inject` doesn't work in the later callbacks, which run outside the
    // injection context.
    const destroyRef = inject(DestroyRef);
    afterNextRender(() => {
      const element = this.text().nativeElement;
      // Needs a line height that computes to a length: '20px' gives 20, but 'normal' gives NaN,
      // and no height is greater than NaN.
      const lineHeight = Number.parseFloat(getComputedStyle(element).lineHeight);
      observeResize(element)
        .pipe(takeUntilDestroyed(destroyRef))
        .subscribe(({ height }) => this.isMultiline.set(height > lineHeight + 1));
    });
  }
}
