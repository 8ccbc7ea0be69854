/*
 * Shows a button that opens a Material menu whose content is an information menu with a header,
 * formatted text and a button. The trigger reaches the panel through the #menu template reference,
 * so the class needs no state or handlers.
 */
import { Component } from '@angular/core';
import { MatMenu, MatMenuTrigger } from '@angular/material/menu';
import { InformationMenuComponent } from '@ui-kit/information-menu/information-menu.component';
import { PopupBodyDirective } from '@ui-kit/popup/popup-body.directive';

@Component({
  selector: 'app-information-menus-demo',
  imports: [InformationMenuComponent, MatMenu, MatMenuTrigger, PopupBodyDirective],
  template: `
    <button type="button" class="primary" [matMenuTriggerFor]="menu">Information menu</button>
    <mat-menu #menu class="light">
      <app-information-menu appPopupBody header="Header message" button="Attribute may be empty">
        Any text <br /><b>with bold</b> or <i>italic</i>
      </app-information-menu>
    </mat-menu>
  `,
})
export class InformationMenusDemoComponent {}
