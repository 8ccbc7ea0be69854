import { Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';

/** Holds the place of a page that is not built yet. */
@Component({
  selector: 'app-placeholder-page',
  template: `
    <h1>{{ title }}</h1>
    <p>This page is still to come.</p>
  `,
  styles: `
    :host {
      display: block;
      height: 100%;
      padding: var(--space-xl);
      background: var(--surface);
    }
    p {
      color: var(--text-muted);
    }
  `,
})
export class PlaceholderPageComponent {
  protected readonly title: string = inject(ActivatedRoute).snapshot.data['title'];
}
