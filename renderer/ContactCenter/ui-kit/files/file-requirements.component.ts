/*
 * Shows a list of texts in a Material menu that belongs to an info button. The button gives its
 * menu trigger to the hover host directive, and the list in the menu refers to the same host,
 * which connects the two for hovering. The menu trigger also lets a click open the menu.
 */
import { Component, input } from '@angular/core';
import { MatMenu, MatMenuTrigger } from '@angular/material/menu';
import {
  DropdownHoverDirective,
  DropdownHoverHostDirective,
} from '@ui-kit/directives/dropdown-hover.directive';
import { IconInfoComponent } from '@ui-kit/icons/icons.component';
import { PopupBodyDirective } from '@ui-kit/popup/popup-body.directive';

/** An info icon that lists the requirements for a file on hover. */
@Component({
  selector: 'app-file-requirements',
  imports: [
    DropdownHoverDirective,
    DropdownHoverHostDirective,
    IconInfoComponent,
    MatMenu,
    MatMenuTrigger,
    PopupBodyDirective,
  ],
  template: `
    <button
      #hoverHost="hoverHost"
      #trigger="matMenuTrigger"
      type="button"
      class="icon"
      aria-label="Requirements"
      [appDropdownHoverHost]="trigger"
      [matMenuTriggerFor]="requirements"
    >
      <app-icon-info />
    </button>
    <mat-menu #requirements yPosition="above" xPosition="before">
      <ul appPopupBody [appDropdownHover]="hoverHost">
        @for (text of texts(); track text) {
          <li>{{ text }}</li>
        }
      </ul>
    </mat-menu>
  `,
  styles: `
    .icon {
      vertical-align: middle;
    }
    ul {
      padding: var(--space-m) var(--space-l) var(--space-m) var(--space-xxl);
      list-style: disc;
    }
  `,
})
export class FileRequirementsComponent {
  /**
   * Shown in the given order. Each text is also the tracking key of its row, so the texts must
   * differ from each other.
   */
  readonly texts = input.required<readonly string[]>();
}
