import { booleanAttribute, Component, input, output, signal, viewChild } from '@angular/core';
import { MatMenu, MatMenuContent, MatMenuTrigger } from '@angular/material/menu';
import {
  AccessEditorComponent,
  type AccessEditorState,
} from '@data/business-numbers/access-editor/access-editor.component';
import type { BusinessNumberAccessOption } from '@data/business-numbers/access-editor/number-access.model';
import { PopupBodyDirective } from '@ui-kit/popup/popup-body.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';

/** A button that opens the access editor. Its content is the icon and the label. */
@Component({
  selector: 'app-numbers-dropdown',
  imports: [
    AccessEditorComponent,
    MatMenu,
    MatMenuContent,
    MatMenuTrigger,
    PopupBodyDirective,
    TooltipDirective,
  ],
  template: `
    <div [appTooltip]="tooltip()">
      <button
        type="button"
        class="secondary"
        #trigger="matMenuTrigger"
        [class.button-active]="trigger.menuOpen"
        [disabled]="disabled()"
        [attr.id-test]="buttonTestId()"
        [matMenuTriggerFor]="menu"
        (menuOpened)="isSelectingAll.set(false); opened.emit()"
      >
        <ng-content />
      </button>
    </div>
    <mat-menu #menu="matMenu" class="light" xPosition="before">
      <ng-template matMenuContent>
        <div class="body" appPopupBody>
          <app-access-editor
            [options]="options()"
            [state]="state()"
            [showSelectAllToggle]="withNewNumbers()"
            [showViewEditableToggle]="!withNewNumbers()"
            (selectAll)="isSelectingAll.set($event)"
            (apply)="close($event)"
          />
        </div>
      </ng-template>
    </mat-menu>
  `,
  styleUrl: './batch-button.scss',
  styles: `
    .body {
      width: 704px;
      max-width: 100%;
      padding: 0 var(--space-s) var(--space-s);
    }
  `,
})
export class NumbersDropdownComponent {
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly tooltip = input('');
  readonly buttonTestId = input.required<string>();
  readonly options = input.required<readonly BusinessNumberAccessOption[] | null>();
  readonly state = input.required<AccessEditorState>();
  /** Offers to give numbers that come later, too. */
  readonly withNewNumbers = input(false, { transform: booleanAttribute });
  readonly opened = output();
  /** Emits whether numbers that come later are included. */
  readonly applied = output<boolean>();

  private readonly trigger = viewChild.required(MatMenuTrigger);
  protected readonly isSelectingAll = signal(false);

  closeMenu(): void {
    this.trigger().closeMenu();
  }

  protected close(isApplied: boolean): void {
    if (isApplied) this.applied.emit(this.isSelectingAll());
    else this.closeMenu();
  }
}
