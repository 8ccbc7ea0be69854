import { Component, type ElementRef, viewChild } from '@angular/core';
import { MatMenu, MatMenuContent, MatMenuTrigger } from '@angular/material/menu';
import { ArrowKeysDirective, findControls } from '@ui-kit/directives/arrow-keys.directive';
import { IconMoreComponent } from '@ui-kit/icons/icons.component';
import { DropdownMenuComponent } from './dropdown-menu.component';
import { DropdownSectionComponent } from './dropdown-section.component';

/**
 * A round button with three dots that opens a menu. Put an `app-action-menu-item` into this element
 * for each menu item. To create the menu from a list, use `app-options-menu` instead.
 */
@Component({
  selector: 'app-dropdown-actions-menu',
  imports: [
    ArrowKeysDirective,
    DropdownMenuComponent,
    DropdownSectionComponent,
    IconMoreComponent,
    MatMenu,
    MatMenuContent,
    MatMenuTrigger,
  ],
  template: `
    <button
      type="button"
      class="circle"
      aria-label="More actions"
      #trigger="matMenuTrigger"
      [class.selected]="trigger.menuOpen"
      [matMenuTriggerFor]="menu"
      (menuOpened)="focusFirst()"
    >
      <app-icon-more class="icon--16px" />
    </button>
    <mat-menu #menu class="reset" xPosition="before">
      <ng-template matMenuContent>
        <app-dropdown-menu class="menu" width="custom" includeButton>
          <app-dropdown-section>
            <div #items appArrowKeys><ng-content /></div>
          </app-dropdown-section>
        </app-dropdown-menu>
      </ng-template>
    </mat-menu>
  `,
  styles: `
    :host {
      display: inline-flex;
    }
    // Puts the copy of the "more" button in the menu exactly over the original.
    .menu {
      min-width: 146px;
      translate: 8px -32px;
    }
  `,
})
export class DropdownActionsMenuComponent {
  private readonly items = viewChild<ElementRef<HTMLElement>>('items');

  /**
   * Focuses the first item. Angular Material does this only for buttons with the `mat-menu-item`
   * attribute.
   */
  protected focusFirst(): void {
    const list = this.items()?.nativeElement;
    if (list) findControls(list)[0]?.focus({ preventScroll: true });
  }
}
