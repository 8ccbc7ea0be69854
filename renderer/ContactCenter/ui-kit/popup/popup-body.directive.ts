import { Directive } from '@angular/core';

/**
 * Use this on menu content that isn't a menu item, for example on a form. The menu doesn't receive
 * clicks and key presses from this element, except for Escape, so that it doesn't close on a click
 * or Tab, or react to the arrow keys.
 */
@Directive({
  selector: '[appPopupBody]',
  host: {
    '(click)': '$event.stopPropagation()',
    '(keydown)': 'keepFromMenu($event)',
  },
})
export class PopupBodyDirective {
  protected keepFromMenu(event: KeyboardEvent): void {
    if (event.key !== 'Escape') event.stopPropagation();
  }
}
