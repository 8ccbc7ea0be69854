/*
 * Shows a title on one line and a close button, and keeps no state of its own. The title comes in
 * from the parent, and a click goes back out as an event. Half of the button stands out above the
 * heading, so a container that hides its overflow would cut it off.
 */
import { Component, input, output } from '@angular/core';
import { ChevronComponent } from '@ui-kit/buttons/chevron.component';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';

/** The heading of a panel that the user can close. The close button is on the upper edge. */
@Component({
  selector: 'app-panel-heading',
  imports: [ChevronComponent, CutTextDirective, IconLabelDirective],
  template: `
    <button
      app-chevron
      type="button"
      icon="close"
      aria-label="Cancel"
      appIconLabel="Cancel"
      (click)="closed.emit()"
    ></button>
    <h4 appCutText>{{ text() }}</h4>
  `,
  styles: `
    :host {
      position: relative;
      display: flex;
      align-items: center;
      justify-content: center;
      height: 64px;
      padding: 0 var(--space-l);
    }
    button {
      position: absolute;
      top: 0;
      left: 50%;
      translate: -50% -50%;
    }
    h4 {
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
  `,
})
export class PanelHeadingComponent {
  readonly text = input.required<string>();
  /**
   * Carries no value. The heading stays visible until the parent removes it.
   */
  readonly closed = output();
}
