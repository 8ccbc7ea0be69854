import { Directive } from '@angular/core';

/**
 * For menu content that isn't a menu item, for example a form. Hides clicks and all keys except
 * Escape from the menu. Otherwise the menu would close on a click or Tab, and use the arrow keys.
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
