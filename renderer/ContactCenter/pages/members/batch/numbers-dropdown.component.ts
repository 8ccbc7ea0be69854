/*
 * Shows a button that opens an overlay with the access editor, while the parent supplies the
 * options and acts on the choice. Opening resets the select-all flag, shows the overlay and then
 * emits `opened`, which a parent can use to start loading. The editor's `apply` event either emits
 * `applied` with that flag or closes the menu. Emitting `applied` leaves the menu open, so the
 * parent has to call `closeMenu` when its work is done.
 */
import { A11yModule } from '@angular/cdk/a11y';
import { CdkConnectedOverlay } from '@angular/cdk/overlay';
import {
  booleanAttribute,
  Component,
  ElementRef,
  inject,
  input,
  output,
  signal,
} from '@angular/core';
import {
  AccessEditorComponent,
  type AccessEditorState,
} from '@data/business-numbers/access-editor/access-editor.component';
import type { BusinessNumberAccessOption } from '@data/business-numbers/access-editor/number-access.model';
import { DropdownMenuComponent } from '@ui-kit/menus/dropdown-menu.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';

/**
 * A button with a menu for choosing business numbers. The parent component provides the button's
 * icon and label.
 */
@Component({
  selector: 'app-numbers-dropdown',
  imports: [
    A11yModule,
    AccessEditorComponent,
    CdkConnectedOverlay,
    DropdownMenuComponent,
    TooltipDirective,
  ],
  template: `
    <div [appTooltip]="tooltip()">
      <button
        type="button"
        class="secondary"
        aria-haspopup="dialog"
        [class.button-active]="isOpen()"
        [attr.aria-expanded]="isOpen()"
        [disabled]="disabled()"
        [attr.id-test]="buttonTestId()"
        (click)="openMenu()"
      >
        <ng-content />
      </button>
    </div>
    <ng-template
      [cdkConnectedOverlay]="overlay"
      [cdkConnectedOverlayOpen]="isOpen()"
      (backdropClick)="closeMenu()"
      (detach)="closeMenu()"
    >
      <app-dropdown-menu
        width="custom"
        role="dialog"
        cdkTrapFocus
        cdkTrapFocusAutoCapture
        [attr.aria-label]="tooltip()"
      >
        <!--
          Focuses the editor instead of its search field, so that Escape closes the menu. In the
          search field, Escape would only clear the text.
        -->
        <app-access-editor
          cdkFocusInitial
          tabindex="-1"
          [options]="options()"
          [state]="state()"
          [showSelectAllToggle]="withNewNumbers()"
          [showViewEditableToggle]="!withNewNumbers()"
          (selectAll)="isSelectingAll.set($event)"
          (apply)="applyOrClose($event)"
        />
      </app-dropdown-menu>
    </ng-template>
  `,
  styleUrl: './batch-button.scss',
  styles: `
    app-dropdown-menu {
      width: 720px;
      max-width: calc(100vw - 16px);
    }
    app-access-editor {
      outline: none;
    }
  `,
})
export class NumbersDropdownComponent {
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly tooltip = input('');
  readonly buttonTestId = input.required<string>();
  /**
   * Null goes to the editor unchanged. The unassign dropdown passes it while its data is loading.
   */
  readonly options = input.required<readonly BusinessNumberAccessOption[] | null>();
  readonly state = input.required<AccessEditorState>();
  /** Whether to show a switch that also assigns any numbers that the company adds later. */
  readonly withNewNumbers = input(false, { transform: booleanAttribute });
  readonly opened = output();
  /**
   * Emits when the user clicks "Apply": true for all current and future numbers, false for the
   * ticked ones.
   */
  readonly applied = output<boolean>();

  protected readonly isOpen = signal(false);
  protected readonly isSelectingAll = signal(false);
  /**
   * The origin is this component's host element, not the inner button. There is a single position,
   * 4px below the host and aligned with its end edge, so a menu that doesn't fit is pushed back on
   * screen, 8px from the viewport's edges.
   */
  protected readonly overlay = {
    origin: inject<ElementRef<HTMLElement>>(ElementRef),
    hasBackdrop: true,
    backdropClass: 'cdk-overlay-transparent-backdrop',
    push: true,
    viewportMargin: 8,
    positions: [
      { originX: 'end', originY: 'bottom', overlayX: 'end', overlayY: 'top', offsetY: 4 } as const,
    ],
  };

  /**
   * Public because a parent calls it after a successful operation. It also runs when the overlay
   * detaches, and calling it on a closed menu changes nothing.
   */
  closeMenu(): void {
    this.isOpen.set(false);
  }

  protected openMenu(): void {
    // The flag outlives the overlay's content, so without this reset a switch turned on in an
    // earlier session of the menu could still make `applied` emit true.
    this.isSelectingAll.set(false);
    this.isOpen.set(true);
    this.opened.emit();
  }

  protected applyOrClose(isApplied: boolean): void {
    // After a true, the menu stays visible while the parent's request runs, and the user can try
    // again if it fails.
    if (isApplied) this.applied.emit(this.isSelectingAll());
    else this.closeMenu();
  }
}
