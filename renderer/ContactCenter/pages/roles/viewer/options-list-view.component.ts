/*
 * Shows an action as text, followed by up to two lists of labels. The parent passes finished
 * texts, and nothing here interprets rights. The labels are also the tracking keys of the loops,
 * so they should be unique within a list.
 */
import { Component, input } from '@angular/core';
import { IconCheckComponent } from '@ui-kit/icons/icons.component';
import { SectionHeadingComponent } from '../permissions/section-heading.component';

/** Lists what a role may do in one area. */
@Component({
  selector: 'app-options-list-view',
  imports: [IconCheckComponent, SectionHeadingComponent],
  template: `
    @if (header(); as header) {
      <app-section-heading [text]="header" [tooltip]="tooltip()" />
    }
    <p>{{ action() }}</p>
    @if (mainCheckboxes().length > 0) {
      <ul>
        @for (label of mainCheckboxes(); track label) {
          <li><app-icon-check class="icon--16px" />{{ label }}</li>
        }
      </ul>
    }
    @if (bottomOptions().length > 0) {
      <hr />
      <ul>
        @for (label of bottomOptions(); track label) {
          <li>{{ label }}</li>
        }
      </ul>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      gap: var(--space-s);
      min-width: 0;
    }
    ul {
      display: grid;
      gap: var(--space-xs);
    }
    li {
      display: flex;
      gap: var(--space-s);
    }
    app-icon-check {
      flex-shrink: 0;
      margin-top: 2px;
    }
    hr {
      width: 24px;
      margin: 0;
    }
  `,
})
export class OptionsListViewComponent {
  /**
   * Without a header, the whole heading is omitted, and the tooltip with it.
   */
  readonly header = input<string>();
  readonly tooltip = input<string>();
  /**
   * Shown even if both lists are empty, so an area without further options still has a line of
   * text.
   */
  readonly action = input.required<string>();
  /** Rights to show with check marks, such as "Refill minutes". */
  readonly mainCheckboxes = input<readonly string[]>([]);
  /**
   * Labels listed without check marks, below a short dividing line. An empty list removes the line
   * too.
   */
  readonly bottomOptions = input<readonly string[]>([]);
}
