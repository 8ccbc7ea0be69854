/*
 * Shows the title, the cancel link and the save button, and keeps no state: the page supplies the
 * inputs and does the saving when `save` fires. The tooltip sits on the span around the button,
 * because a disabled button may not fire the mouse events it needs.
 */
import { booleanAttribute, Component, input, output } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';

/** The title of a page that edits a member, with the buttons "Cancel" and "Save". */
@Component({
  selector: 'app-member-form-header',
  imports: [RouterLink, TooltipDirective],
  template: `
    <h1>{{ title() }}</h1>
    <a
      class="secondary"
      [class.disabled]="loading()"
      [attr.id-test]="testPrefix() + '-cancel'"
      [routerLink]="cancelLink()"
      >Cancel</a
    >
    <span appTooltipPosition="bottom" appTooltipAlignment="end" [appTooltip]="saveLock()">
      <button
        type="button"
        class="accent"
        [attr.id-test]="testPrefix() + '-save'"
        [disabled]="saveDisabled()"
        (click)="save.emit()"
      >
        Save
      </button>
    </span>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: var(--space-s);
    }
    h1 {
      flex: 1;
    }
    .disabled {
      opacity: 0.4;
    }
  `,
})
export class MemberFormHeaderComponent {
  readonly title = input.required<string>();
  readonly cancelLink = input.required<readonly string[]>();
  /**
   * A prefix of "member" gives the test ids "member-cancel" and "member-save".
   */
  readonly testPrefix = input.required<string>();
  /**
   * Only dims the cancel link, which still works. `MemberFormPageBase.save` allows for a link
   * clicked during a save.
   */
  readonly loading = input(false, { transform: booleanAttribute });
  /**
   * Separate from `saveLock`, which is null during loading although the button must be disabled
   * then.
   */
  readonly saveDisabled = input(false, { transform: booleanAttribute });
  /** The reason why the form can't be saved. Shown as a tooltip. */
  readonly saveLock = input<string | null>(null);
  readonly save = output();
}
