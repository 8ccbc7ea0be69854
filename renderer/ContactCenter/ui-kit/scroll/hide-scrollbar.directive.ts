import { Directive } from '@angular/core';

/** Scrolls natively, without a visible bar. */
@Directive({
  selector: '[appHideScrollbar]',
  host: { '[style.overflow]': `'auto'`, '[style.scrollbar-width]': `'none'` },
})
export class HideScrollbarDirective {}
