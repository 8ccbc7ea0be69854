import { afterNextRender, Component, computed, ElementRef, inject, input } from '@angular/core';
import { transformText } from '@ui-kit/search/search-highlight.model';

/** Shows the full text and scrolls to the first search match. */
@Component({
  selector: 'app-whole-text',
  template: `<p tabindex="0" [innerHTML]="markedText()"></p>`,
  styles: `
    p {
      min-height: 32px;
      max-height: 176px;
      margin: 8px;
      padding: 8px 12px;
      overflow-y: auto;
      border: 1px solid var(--border);
      border-radius: var(--radius-m);
      overflow-wrap: anywhere;
      white-space: pre-wrap;
    }
  `,
})
export class WholeTextComponent {
  readonly text = input.required<string>();
  readonly search = input('');

  /**
   * The text as HTML, with the search match highlighted. `SearchHighlightDirective` isn't used
   * here, because it removes the first line break.
   */
  protected readonly markedText = computed(() => transformText(this.text(), this.search()));

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterNextRender(() =>
      element.querySelector('.text-highlight-search')?.scrollIntoView({ block: 'nearest' }),
    );
  }
}
