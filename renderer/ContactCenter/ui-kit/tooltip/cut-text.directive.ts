import { Directive, ElementRef, inject, input } from '@angular/core';
import { escapeHtml } from '@ui-kit/markup/escape-html.model';
import { TooltipDirective } from './tooltip.directive';

/** Some fonts have letters that are up to 8 px taller than their line but aren't cut off. */
const letterOverhang = 8;

const isCut = (element: Element): boolean =>
  element.scrollWidth > element.clientWidth ||
  element.scrollHeight > element.clientHeight + letterOverhang;

/**
 * Returns the text of an element or field if any of it is cut off, or an empty string otherwise.
 */
function readCutText(element: HTMLElement): string {
  const isAnyTextCut = [element, ...element.children].some(isCut);
  if (!isAnyTextCut) return '';
  const field = element.querySelector('input');
  if (!field) return element.innerText;
  return field.type === 'password' ? '' : field.value;
}

/**
 * Shows the full text as a tooltip if the text is cut off. Use this on the element that cuts off
 * the text, or on its parent, but not together with `appTooltip`.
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
  /** The tooltip to show if the text isn't cut off. */
  readonly appCutText = input('');

  constructor() {
    const tooltip = inject(TooltipDirective);
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // Measures the text only on hover, because measuring all texts in advance would be slow.
    element.addEventListener('mouseenter', () => {
      tooltip.appTooltip = escapeHtml(readCutText(element) || this.appCutText());
    });
  }
}
