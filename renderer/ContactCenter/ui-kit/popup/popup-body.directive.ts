import { Directive } from '@angular/core';

/**
 * Use this on menu content that isn't a menu item, for example on a form. Clicks and key presses in
 * the content would otherwise close the menu or move the focus. Escape still closes the menu.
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
