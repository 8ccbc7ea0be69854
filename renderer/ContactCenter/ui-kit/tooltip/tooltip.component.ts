import { Component, computed, type ElementRef, input, viewChild } from '@angular/core';
import { hasAnyValue } from '@core/utils/object-utils.model';
import {
  IconExternalLinkComponent,
  IconInfoComponent,
  IconWarningComponent,
} from '@ui-kit/icons/icons.component';
import type { TooltipOptions, TooltipVariant } from './tooltip.model';

/**
 * The tooltip that `TooltipDirective` shows. The host element is larger than the visible bubble,
 * because it includes the gap between the bubble and the hovered element.
 */
@Component({
  selector: 'app-tooltip',
  imports: [IconExternalLinkComponent, IconInfoComponent, IconWarningComponent],
  templateUrl: './tooltip.component.html',
  styleUrl: './tooltip.component.scss',
  host: { role: 'tooltip', '[class]': '"variant-" + variant()' },
})
export class TooltipComponent {
  readonly title = input<string>();
  readonly text = input<string>();
  readonly note = input<string>();
  readonly options = input<TooltipOptions>();
  readonly showIcon = input(false);
  readonly variant = input<TooltipVariant>('default');

  readonly tooltipTextElement = viewChild<ElementRef<HTMLElement>>('textElement');

  protected readonly hasFooter = computed(() => hasAnyValue(this.options()));
}
