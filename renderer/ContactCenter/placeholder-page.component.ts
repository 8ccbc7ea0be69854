/*
 * Shows a title and a short notice next to a working softphone. One component can serve many
 * routes, since the title comes from the data of the route. The grid gives the notice three
 * quarters of the free width and the softphone the rest.
 */
import { Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { WebphoneComponent } from '@webphone/panel/webphone.component';

/** Holds the place of a page that is not built yet. Calls come in here too. */
@Component({
  selector: 'app-placeholder-page',
  imports: [WebphoneComponent],
  template: `
    <section>
      <h1>{{ title }}</h1>
      <p>This page is still to come.</p>
    </section>
    <app-webphone />
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 9fr) minmax(0, 3fr);
      grid-template-rows: minmax(0, 1fr);
      gap: var(--space-xl);
      height: 100%;
      padding: var(--space-l) var(--app-horizontal-padding);
      background: var(--surface-sunken);

      @media (max-width: 1600px) {
        gap: var(--space-l);
      }
    }
    section {
      padding: var(--space-xl);
      border-radius: var(--radius-l);
      background: var(--surface);
    }
    p {
      color: var(--text-muted);
    }
  `,
})
export class PlaceholderPageComponent {
  /**
   * Read once from the snapshot, so it doesn't follow later changes of the route data. A route
   * without a `title` gets an empty heading.
   */
  protected readonly title: string = inject(ActivatedRoute).snapshot.data['title'];
}
