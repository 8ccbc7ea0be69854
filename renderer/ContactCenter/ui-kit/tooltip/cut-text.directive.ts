import { Directive, ElementRef, inject, input } from '@angular/core';
import { escapeHtml } from '@ui-kit/markup/escape-html.model';
import { TooltipDirective } from './tooltip.directive';

/** In some fonts, letters are higher than their line by up to this many px, although nothing is cut off. */
const letterOverhang = 8;

const isCut = (element: Element): boolean =>
  element.scrollWidth > element.clientWidth ||
  element.scrollHeight > element.clientHeight + letterOverhang;

/**
 * Returns the full text of an element or field that is cut off, or an empty text if all of it is visible.
 */
function readCutText(element: HTMLElement): string {
  if (![element, ...element.children].some(isCut)) return '';
  const field = element.querySelector('input');
  if (field) return field.type === 'password' ? '' : field.value;
  return element.innerText;
}

/**
 * Shows the full text as a tooltip if it is cut off. Use this on the element that cuts off the text, or on
 * its parent. The element can't have an `appTooltip` as well.
 */
@Directive({
  selector: '[appCutText]',
  hostDirectives: [
    {
      directive: TooltipDirective,
      inputs: [
        'appTooltipPosition',
        'appTooltipAlignment',
        'appTooltipClass',
        'appTooltipDisabled',
      ],
    },
  ],
})
export class CutTextDirective {
  /** The tooltip of a text that is not cut off. */
  readonly appCutText = input('');

  constructor() {
    const tooltip = inject(TooltipDirective);
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // Runs before the listener of the tooltip. So a text is measured only when the pointer enters it.
    element.addEventListener('mouseenter', () => {
      tooltip.appTooltip = escapeHtml(readCutText(element) || this.appCutText());
    });
  }
}
