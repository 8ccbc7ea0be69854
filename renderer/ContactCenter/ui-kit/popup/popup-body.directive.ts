import { Directive } from '@angular/core';

/**
 * For content of a menu that is no menu item. Keeps clicks and keys in it from the menu, which
 * would close on a click or Tab and handle the arrow keys. Only Escape reaches the menu.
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
