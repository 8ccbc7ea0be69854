import { Directive, ElementRef, inject, input } from '@angular/core';
import { escapeHtml } from '@ui-kit/markup/escape-html.model';
import { TooltipDirective } from './tooltip.directive';

/** In px. The letters of some fonts are higher than their line, although nothing is cut. */
const letterOverhang = 8;

const isCut = (element: Element): boolean =>
  element.scrollWidth > element.clientWidth ||
  element.scrollHeight > element.clientHeight + letterOverhang;

/** Returns the full text of an element or a field that is cut, or else an empty text. */
function readCutText(element: HTMLElement): string {
  if (![element, ...element.children].some(isCut)) return '';
  const field = element.querySelector('input');
  if (field) return field.type === 'password' ? '' : field.value;
  return element.innerText;
}

/**
 * Shows a text in full as a tooltip when it is cut. Goes on the element that cuts it or on its
 * parent, in place of another tooltip.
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
  /** The tooltip of a text that is not cut. */
  readonly appCutText = input('');

  constructor() {
    const tooltip = inject(TooltipDirective);
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // Registered before the listener of the tooltip. So a text is measured only when the pointer
    // enters.
    element.addEventListener('mouseenter', () => {
      tooltip.appTooltip = escapeHtml(readCutText(element) || this.appCutText());
    });
  }
}
