/*
 * Draws the frame around projected dialog content, keeps the focus inside it and reports when the
 * dialog should close. The close button, Escape and page changes all lead to `closed`. The frame
 * doesn't remove itself: its parent must handle `closed` and dispose the overlay.
 */
import { A11yModule } from '@angular/cdk/a11y';
import { booleanAttribute, Component, inject, input, output } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { ChevronComponent } from '@ui-kit/buttons/chevron.component';
import { selectPageChanges } from '@ui-kit/modal/page-changes';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';

/** A dialog frame with a title and a close button, used for passwords and invitations. */
@Component({
  selector: 'app-modal-wrapper',
  imports: [A11yModule, ChevronComponent, TooltipDirective],
  template: `
    <div
      class="box"
      role="dialog"
      aria-modal="true"
      aria-labelledby="modal-wrapper-title"
      cdkTrapFocus
      cdkTrapFocusAutoCapture
      [class.full-height]="fullHeight()"
    >
      <header role="presentation">
        <h2 id="modal-wrapper-title">{{ header() }}</h2>
        <button
          app-chevron
          type="button"
          icon="close"
          aria-label="Close"
          appTooltip="Close"
          (click)="closed.emit()"
        ></button>
      </header>
      <ng-content />
    </div>
  `,
  styleUrl: './modal-wrapper.component.scss',
  host: { '(keydown.escape)': 'closeUnlessEdited()' },
})
export class ModalWrapperComponent {
  readonly header = input.required<string>();
  readonly fullHeight = input(false, { transform: booleanAttribute });
  /** Whether the user has typed anything. If so, Escape and navigation don't close the dialog. */
  readonly hasInput = input(false, { transform: booleanAttribute });
  readonly closed = output();

  /**
   * The overlay lives outside the routed page, so navigation alone wouldn't remove it.
   */
  constructor() {
    selectPageChanges(inject(Router))
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.closeUnlessEdited());
  }

  /**
   * The close button bypasses this check and closes the dialog even after typing. A parent that
   * doesn't bind `hasInput` gets a dialog that Escape closes regardless of its content.
   */
  protected closeUnlessEdited(): void {
    if (!this.hasInput()) this.closed.emit();
  }
}
