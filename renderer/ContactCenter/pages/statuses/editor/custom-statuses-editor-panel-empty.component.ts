/*
 * Shows a picture, a heading and one of two texts, depending on a single input. Users who may
 * create statuses get an invitation and a button, and the others are told to contact their
 * administrator. The component creates nothing itself: it only tells its parent that the button
 * was clicked.
 */
import { booleanAttribute, Component, input, output } from '@angular/core';

/** Shown instead of the list of custom statuses if there are none. */
@Component({
  selector: 'app-custom-statuses-editor-panel-empty',
  template: `
    <img src="assets/images/art/no-custom-statuses.svg" alt="" width="240" height="148" />
    <h3>No custom statuses yet</h3>
    @if (disabled()) {
      <p>
        Custom statuses can reflect specific activities like training, breaks, or focused work. You
        don't have permission to create new statuses, contact your administrator for assistance.
      </p>
    } @else {
      <p>
        Enhance team productivity by creating custom statuses that reflect specific activities like
        training, breaks, or focused work
      </p>
      <button type="button" class="secondary" (click)="createClick.emit()">Add status</button>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      min-width: 0;
      padding: var(--space-xl);
      padding-bottom: calc(var(--space-xl) + var(--softphone-rise, 0px));
      border-radius: var(--radius-l);
      background: var(--surface);
      text-align: center;
    }
    h3 {
      margin-top: var(--space-xl);
    }
    p {
      max-width: 400px;
      margin-top: var(--space-s);
      color: var(--text-muted);
    }
    button {
      margin-top: var(--space-xl);
    }
  `,
})
export class CustomStatusesEditorPanelEmptyComponent {
  /**
   * The transform lets a bare `disabled` attribute count as true. The default is false, so a
   * parent that leaves it out offers the button.
   */
  readonly disabled = input(false, { transform: booleanAttribute });
  /**
   * Carries no value. It can fire only while `disabled` is false, because the button exists only
   * in that branch.
   */
  readonly createClick = output();
}
