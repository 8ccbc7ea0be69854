import { Directive } from '@angular/core';

/**
 * Goes on what a menu holds besides its own items. The menu would close on a click or Tab in it,
 * and take Home, End and the arrows from its inputs; only Escape is left to the menu.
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
