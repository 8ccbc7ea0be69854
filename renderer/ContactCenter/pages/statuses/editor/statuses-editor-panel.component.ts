import { CdkScrollable } from '@angular/cdk/scrolling';
import { booleanAttribute, Component, input } from '@angular/core';

/** A titled panel that scrolls its content, with placeholders while it loads. */
@Component({
  selector: 'app-statuses-editor-panel',
  imports: [CdkScrollable],
  template: `
    <header>
      <h2>{{ header() }}</h2>
      <p>{{ description() }}</p>
    </header>
    <!-- Rows can be dragged beyond the visible part, so the list that holds them has to know it. -->
    <div class="content" cdkScrollable>
      @if (loading()) {
        <div class="title skeleton-animation__light"></div>
        <div class="row skeleton-animation__light"></div>
        <div class="row skeleton-animation__light"></div>
      } @else {
        <ng-content />
      }
    </div>
  `,
  styleUrl: './statuses-editor-panel.component.scss',
  host: { role: 'region', '[attr.aria-label]': 'header()', '[attr.aria-busy]': 'loading()' },
})
export class StatusesEditorPanelComponent {
  readonly header = input.required<string>();
  readonly description = input.required<string>();
  readonly loading = input(false, { transform: booleanAttribute });
}
