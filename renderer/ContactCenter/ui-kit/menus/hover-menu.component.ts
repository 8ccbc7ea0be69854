import { NgTemplateOutlet } from '@angular/common';
import { Component, input, signal, type TemplateRef, viewChild } from '@angular/core';
import { MatMenu, MatMenuContent, MatMenuTrigger } from '@angular/material/menu';
import {
  DropdownHoverDirective,
  DropdownHoverHostDirective,
} from '@ui-kit/directives/dropdown-hover.directive';
import { PopupBodyDirective } from '@ui-kit/popup/popup-body.directive';

/**
 * A button that shows a menu with details on hover or click. The menu is created only when needed,
 * because a long list may contain many of these buttons.
 */
@Component({
  selector: 'app-hover-menu',
  imports: [
    DropdownHoverDirective,
    DropdownHoverHostDirective,
    MatMenu,
    MatMenuContent,
    MatMenuTrigger,
    NgTemplateOutlet,
    PopupBodyDirective,
  ],
  template: `
    <button
      type="button"
      #trigger="matMenuTrigger"
      #hoverHost="hoverHost"
      [matMenuTriggerFor]="menu() ?? null"
      [appDropdownHoverHost]="trigger"
      (mouseenter)="isNeeded.set(true)"
      (focus)="isNeeded.set(true)"
    >
      @if (label()) {
        <span class="screen-reader">{{ label() }}</span>
      }
      <ng-content />
    </button>
    @if (isNeeded()) {
      <mat-menu [class]="panel()" [hasBackdrop]="false">
        <ng-template matMenuContent>
          <div appPopupBody [appDropdownHover]="hoverHost">
            <ng-container [ngTemplateOutlet]="content()" />
          </div>
        </ng-template>
      </mat-menu>
    }
  `,
  styles: `
    :host {
      display: inline-flex;
      min-width: 0;
    }
    button {
      position: relative;
      display: inline-flex;
      align-items: center;
      gap: inherit;
      max-width: 100%;
      border-radius: var(--radius-s);
    }
  `,
})
export class HoverMenuComponent {
  readonly content = input.required<TemplateRef<unknown>>();
  /** Text that only screen readers read, before the text of the button. */
  readonly label = input('');
  /** "reset" removes the menu's styles, for content that has its own styles. */
  readonly panel = input<'light' | 'reset'>('light');

  protected readonly menu = viewChild(MatMenu);
  protected readonly isNeeded = signal(false);
}
