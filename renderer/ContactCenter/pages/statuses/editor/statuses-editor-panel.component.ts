/*
 * Draws a page region with a heading, a description and a scrollable body that holds the parent's
 * content.
 */
import { CdkScrollable } from '@angular/cdk/scrolling';
import { booleanAttribute, Component, input } from '@angular/core';

/**
 * One half of the statuses editor: "Default" or "Custom". Shows loading placeholders until the
 * statuses are loaded.
 */
@Component({
  selector: 'app-statuses-editor-panel',
  imports: [CdkScrollable],
  template: `
    <header>
      <h2>{{ header() }}</h2>
      <p>{{ description() }}</p>
    </header>
    <!-- cdkScrollable scrolls the list when the user drags a row to its edge. -->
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
  /**
   * Serves both as the visible heading and as the region's accessible name.
   */
  readonly header = input.required<string>();
  readonly description = input.required<string>();
  /**
   * While true, the body shows placeholders and the region is marked as busy. Angular still
   * instantiates the projected content, even though it isn't rendered.
   */
  readonly loading = input(false, { transform: booleanAttribute });
}
