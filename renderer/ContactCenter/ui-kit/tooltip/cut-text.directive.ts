import { Directive, ElementRef, inject, input } from '@angular/core';
import { escapeHtml } from '@ui-kit/markup/escape-html.model';
import { TooltipDirective } from './tooltip.directive';

/** In px. Letters may reach that far out of a line that is whole. */
const letterOverhang = 8;

const isCut = (element: Element): boolean =>
  element.scrollWidth > element.clientWidth ||
  element.scrollHeight > element.clientHeight + letterOverhang;

/** The whole text of an element or a field that shows only its beginning, else an empty text. */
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
      inputs: ['appTooltipPosition', 'appTooltipAlignment', 'appTooltipDisabled'],
    },
  ],
})
export class CutTextDirective {
  /** What the tooltip says of a text that fits. */
  readonly appCutText = input('');

  constructor() {
    const tooltip = inject(TooltipDirective);
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // Before the tooltip's own listener, so that a text is measured only when the pointer comes.
    element.addEventListener('mouseenter', () => {
      tooltip.appTooltip = escapeHtml(readCutText(element) || this.appCutText());
    });
  }
}
