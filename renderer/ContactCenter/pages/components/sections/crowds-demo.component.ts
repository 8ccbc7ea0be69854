/*
 * A click on a button stores its label in a signal, and the template's switch creates the crowd
 * whose case equals that label. Choosing another label removes the old crowd first.
 */
import { Component, signal } from '@angular/core';
import { SearchHighlightDirective } from '@ui-kit/search/search-highlight.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';

/**
 * Gives the numbers from 0 to length - 1, so count(3) is [0, 1, 2].
 */
const count = (length: number) => Array.from({ length }, (_, index) => index);

/** Renders thousands of texts, tooltips or search matches, to measure how much time each takes. */
@Component({
  selector: 'app-crowds-demo',
  imports: [SearchHighlightDirective, TooltipDirective],
  template: `
    <h2>Crowds</h2>
    <div class="demo-panel light">
      @for (kind of kinds; track kind) {
        <button type="button" class="secondary" (click)="shown.set(kind)">{{ kind }}</button>
      }
    </div>
    @switch (shown()) {
      @case ('5,000 texts') {
        @for (index of texts; track index) {
          <span>{{ index }}</span>
        }
      }
      @case ('5,000 tooltips') {
        @for (index of texts; track index) {
          <span [appTooltip]="'Text ' + index">{{ index }}</span>
        }
      }
      @case ('1,000 matches') {
        @for (index of lines; track index) {
          <p appSearchHighlight="invoice" appSearchHighlightSubstr>
            Caller {{ index }} would like to have the invoice of last month once more
          </p>
        }
      }
    }
  `,
  styles: `
    span {
      margin-right: 8px;
    }
    p {
      width: 240px;
      overflow: hidden;
      white-space: nowrap;
    }
  `,
})
export class CrowdsDemoComponent {
  /**
   * Each label but the first must match a switch case to the letter. 'Nobody' matches none and so
   * clears the page.
   */
  protected readonly kinds = ['Nobody', '5,000 texts', '5,000 tooltips', '1,000 matches'];
  protected readonly shown = signal('Nobody');
  /**
   * Texts and tooltips share this list, so their times differ by the cost of the tooltips alone.
   */
  protected readonly texts = count(5000);
  protected readonly lines = count(1000);
}
