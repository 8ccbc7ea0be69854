/*
 * Turns a `ModalProperties` object into a title, a description and three buttons, and reports the
 * clicked one through `answered`. It keeps no state and closes nothing, so the parent has to act
 * on the result.
 */
import { Component, input, output } from '@angular/core';
import { ClickGuardDirective } from '@ui-kit/directives/click-guard.directive';
import { IconCloseComponent } from '@ui-kit/icons/icons.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import type { ModalProperties, ModalResult } from './modal.service';

/** The question in a dialog, and the buttons that answer it. */
@Component({
  selector: 'app-modal-content',
  imports: [ClickGuardDirective, IconCloseComponent, TooltipDirective],
  template: `
    <header role="presentation">
      <h2 [id]="idPrefix() + '-title'">{{ properties().title }}</h2>
      <button
        type="button"
        class="icon"
        aria-label="Close"
        [appTooltip]="properties().closeTooltip || 'Close'"
        (click)="answered.emit('closed')"
      >
        <app-icon-close />
      </button>
    </header>
    @if (properties().allowHtml) {
      <p [id]="idPrefix() + '-description'" [innerHTML]="properties().description"></p>
    } @else {
      <p class="plain" [id]="idPrefix() + '-description'">{{ properties().description }}</p>
    }
    <footer>
      <button type="button" class="secondary" (click)="answered.emit('cancelled')">
        {{ properties().cancelText }}
      </button>
      <button
        type="button"
        class="primary"
        [appClickGuard]="[properties()]"
        (click)="answered.emit('confirmed')"
      >
        {{ properties().confirmText }}
      </button>
    </footer>
  `,
  styleUrl: './modal-content.component.scss',
})
export class ModalContentComponent {
  /**
   * With `allowHtml`, the description is parsed as HTML, so names and other data in it need
   * `escapeHtml` first: `a<b` becomes `a&lt;b`. Without it, the description is plain text, and
   * such escapes would show up literally.
   */
  readonly properties = input.required<ModalProperties>();
  /** Makes the ids of the title and the description unique, because two dialogs can be open. */
  readonly idPrefix = input.required<string>();
  /**
   * The X emits "closed" and the secondary button "cancelled". `ConfirmationModalComponent` turns
   * both into false, since it compares only with "confirmed".
   */
  readonly answered = output<ModalResult>();
}
