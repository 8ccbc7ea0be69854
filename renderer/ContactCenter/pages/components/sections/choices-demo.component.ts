/*
 * Shows Material checkboxes, radio buttons, slide toggles and a menu in their various states, once
 * on a light and once on a dark panel. The loop over the two theme names creates both copies from
 * the same markup. There is no state in the class: the starting values are plain attributes, and
 * later clicks change just the Material controls themselves.
 */
import { Component } from '@angular/core';
import { MatCheckbox } from '@angular/material/checkbox';
import { MatMenu, MatMenuItem, MatMenuTrigger } from '@angular/material/menu';
import { MatRadioButton, MatRadioGroup } from '@angular/material/radio';
import { MatSlideToggle } from '@angular/material/slide-toggle';
import { IconPencilComponent, IconTrashComponent } from '@ui-kit/icons/icons.component';

/**
 * The menu is declared inside the loop, so each pass has its own #menu and the button opens the
 * one of its theme. The theme class is set on the menu as well as on the panel, because Material
 * renders an open menu in an overlay outside the panel, where the panel's class can't reach it.
 */
@Component({
  selector: 'app-choices-demo',
  imports: [
    IconPencilComponent,
    IconTrashComponent,
    MatCheckbox,
    MatMenu,
    MatMenuItem,
    MatMenuTrigger,
    MatRadioButton,
    MatRadioGroup,
    MatSlideToggle,
  ],
  template: `
    <h2>Choices and menus</h2>
    @for (theme of ['light', 'dark']; track theme) {
      <div class="demo-panel" [class]="theme">
        <mat-checkbox>Off</mat-checkbox>
        <mat-checkbox checked>On</mat-checkbox>
        <mat-checkbox indeterminate>Some</mat-checkbox>
        <mat-checkbox checked disabled>On, disabled</mat-checkbox>
        <mat-checkbox disabled>Off, disabled</mat-checkbox>
        <mat-radio-group aria-label="Select an option" value="1">
          <mat-radio-button value="1">First</mat-radio-button>
          <mat-radio-button value="2">Second</mat-radio-button>
          <mat-radio-button value="3" disabled>Third</mat-radio-button>
        </mat-radio-group>
        <mat-slide-toggle>Off</mat-slide-toggle>
        <mat-slide-toggle checked>On</mat-slide-toggle>
        <mat-slide-toggle disabled>Off</mat-slide-toggle>
        <mat-slide-toggle checked disabled>On</mat-slide-toggle>
        <button type="button" class="secondary" [matMenuTriggerFor]="menu">Menu</button>
        <mat-menu #menu [class]="theme">
          <button mat-menu-item><app-icon-pencil matMenuItemIcon class="icon--16px" />Edit</button>
          <button mat-menu-item class="selected">Chosen</button>
          <button mat-menu-item disabled>Disabled</button>
          <hr />
          <button mat-menu-item><app-icon-trash matMenuItemIcon class="icon--16px" />Delete</button>
        </mat-menu>
      </div>
    }
  `,
})
export class ChoicesDemoComponent {}
