import { NgTemplateOutlet } from '@angular/common';
import {
  afterNextRender,
  afterRenderEffect,
  booleanAttribute,
  Component,
  type ElementRef,
  inject,
  Injector,
  input,
  output,
  signal,
  type TemplateRef,
  viewChild,
} from '@angular/core';
import { MatMenu, MatMenuContent, MatMenuTrigger } from '@angular/material/menu';
import { IconMoreHorizontalComponent } from '@ui-kit/icons/icons.component';
import { PopupBodyDirective } from '@ui-kit/popup/popup-body.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';

/**
 * A cell that opens a menu with details. The menu is created only when the cell is hovered or
 * focused, because a table has hundreds of these cells.
 */
@Component({
  selector: 'app-cell-menu',
  imports: [
    IconMoreHorizontalComponent,
    MatMenu,
    MatMenuContent,
    MatMenuTrigger,
    NgTemplateOutlet,
    PopupBodyDirective,
    TooltipDirective,
  ],
  template: `
    <button
      type="button"
      class="trigger"
      [appTooltip]="tooltip()"
      [attr.aria-label]="label() || null"
      [matMenuTriggerFor]="menu() ?? null"
      (mouseenter)="isNeeded.set(true)"
      (focus)="isNeeded.set(true)"
      (click)="openWhenCreated()"
      (menuOpened)="opened.emit()"
    >
      <ng-content />
      @if (isNeeded()) {
        <app-icon-more-horizontal class="more icon--24px" />
      }
    </button>
    @if (isNeeded()) {
      <mat-menu class="light">
        <ng-template matMenuContent>
          <div
            #body
            appPopupBody
            class="body"
            tabindex="-1"
            [style.width.px]="width()"
            (click)="closesOnClick() && close()"
            (keydown.enter)="closesOnClick() && close()"
          >
            <ng-container [ngTemplateOutlet]="details()" />
          </div>
        </ng-template>
      </mat-menu>
    }
  `,
  styleUrl: './cell-menu.component.scss',
})
export class CellMenuComponent {
  readonly details = input.required<TemplateRef<unknown>>();
  readonly tooltip = input('View more');
  /** The accessible name, for cells whose content has no text. */
  readonly label = input('');
  /** The width of the menu's content in px. */
  readonly width = input(272);
  readonly closesOnClick = input(false, { transform: booleanAttribute });
  readonly opened = output();

  private readonly injector = inject(Injector);
  private readonly trigger = viewChild.required(MatMenuTrigger);
  private readonly body = viewChild<ElementRef<HTMLElement>>('body');
  protected readonly menu = viewChild(MatMenu);
  protected readonly isNeeded = signal(false);

  constructor() {
    // Focuses the content before the menu can focus its own panel. If the panel had the focus,
    // pressing Tab would close the menu.
    afterRenderEffect({ write: () => this.body()?.nativeElement.focus() });
  }

  close(): void {
    this.trigger().closeMenu();
  }

  /** Creates and opens the menu if the user clicks before it exists. */
  protected openWhenCreated(): void {
    if (this.menu()) return;
    this.isNeeded.set(true);
    afterNextRender(() => this.trigger().openMenu(), { injector: this.injector });
  }
}
