/*
 * Wraps the general empty-results view with texts that suit a search, and can shrink it. The texts
 * are passed on as custom texts, so an empty string brings back the default text of that view.
 */
import { Component, input } from '@angular/core';
import { EmptyResultsComponent } from './empty-results.component';

/** Shown instead of a list if no entry matches the search. */
@Component({
  selector: 'app-not-found-result',
  imports: [EmptyResultsComponent],
  template: `
    <app-empty-results [class]="size()" [customTitle]="title()" [customDescription]="message()" />
  `,
  styles: `
    :host {
      display: block;
      height: 100%;
    }
    .small {
      zoom: 0.7;
    }
  `,
})
export class NotFoundResultComponent {
  readonly title = input('No results found');
  readonly message = input('Please refine your search criteria and try again');
  /**
   * Used directly as the class name of the inner view. `small` scales it to 70 %, so the 290 px
   * wide picture takes up 203 px.
   */
  readonly size = input<'default' | 'small'>('default');
}
