import { Directive } from '@angular/core';

/** Makes an element scrollable without a visible scroll bar. */
@Directive({
  selector: '[appHideScrollbar]',
  host: { '[style.overflow]': `'auto'`, '[style.scrollbar-width]': `'none'` },
})
export class HideScrollbarDirective {}
