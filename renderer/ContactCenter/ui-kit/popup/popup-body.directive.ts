import { Directive } from '@angular/core';

/**
 * For content of a menu that isn't a menu item, for example a form. Keeps clicks and keys from the
 * menu. Otherwise the menu would close on a click or Tab, and use the arrow keys itself. Only Escape
 * reaches the menu.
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
