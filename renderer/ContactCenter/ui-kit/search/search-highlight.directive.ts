import { ViewportRuler } from '@angular/cdk/scrolling';
import {
  type AfterContentChecked,
  afterRenderEffect,
  booleanAttribute,
  computed,
  Directive,
  ElementRef,
  inject,
  InjectionToken,
  input,
  linkedSignal,
  signal,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { scan } from 'rxjs';
import { cutToMatch, transformSwapText, transformText } from './search-highlight.model';

/** Counts window resizes. All highlighted elements share this counter and its event listener. */
const WINDOW_RESIZES = new InjectionToken('search-highlight.window_resizes', {
  factory: () =>
    toSignal(
      inject(ViewportRuler)
        .change()
        .pipe(scan((count) => count + 1, 0)),
    ),
});

/** Highlights search matches in an element, which must contain only text. */
@Directive({ selector: '[appSearchHighlight], [appSearchHighlightSwapText]' })
export class SearchHighlightDirective implements AfterContentChecked {
  readonly appSearchHighlight = input<string | null>();
  /** Text to show instead of the element's own text. */
  readonly appSearchHighlightText = input<string | null>();
  /** Whether the beginning of a long line is cut off, so that the match is visible. */
  readonly appSearchHighlightSubstr = input(false, { transform: booleanAttribute });
  /** Like `appSearchHighlight`, but highlights each word of the query separately. */
  readonly appSearchHighlightSwapText = input<string | null>();

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  // The text nodes from the template. Angular keeps updating them even while the highlighted nodes
  // replace them.
  private templateNodes: Node[] = [];
  private highlightedNodes: Node[] = [];
  private readonly templateText = signal('');

  private readonly query = computed(() => this.appSearchHighlight() ?? '');
  private readonly text = computed(() =>
    (this.appSearchHighlightText() || this.templateText()).replace(/\r?\n/, ''),
  );
  private readonly resizes = inject(WINDOW_RESIZES);
  /**
   * The visible text, possibly without its beginning. Null until the text has been measured. A new
   * text, a new query or a window resize sets this to null again.
   */
  private readonly cutText = linkedSignal<unknown, string | null>({
    source: () => [this.text(), this.query(), this.appSearchHighlightSubstr() && this.resizes()],
    computation: () => null,
  });

  constructor() {
    // Angular runs `write` for all elements before it runs `read` for any of them. The browser then
    // calculates the layout only once for a whole list.
    afterRenderEffect({
      write: () => this.showHighlightedText(this.cutText() ?? this.text()),
      read: () => {
        if (!this.appSearchHighlightSubstr() || !this.query() || this.cutText() !== null) return;
        this.cutText.set(this.cutTextToMatch());
      },
    });
  }

  ngAfterContentChecked(): void {
    const isTemplateTextShown = this.element.firstChild !== this.highlightedNodes[0];
    if (isTemplateTextShown) {
      this.templateNodes = [...this.element.childNodes];
      this.highlightedNodes = [];
    }
    this.templateText.set(this.templateNodes.map(({ textContent }) => textContent).join(''));
  }

  private showHighlightedText(text: string): void {
    const wordsToHighlight = this.appSearchHighlightSwapText();
    const hasQuery = !!this.query() || !!wordsToHighlight;
    const isTemplateTextEnough = !hasQuery && !this.appSearchHighlightText();
    if (!text || isTemplateTextEnough) {
      this.restoreTemplateNodes();
      return;
    }
    this.element.innerHTML = wordsToHighlight
      ? transformSwapText(text, wordsToHighlight)
      : transformText(text, this.query());
    this.highlightedNodes = [...this.element.childNodes];
  }

  private restoreTemplateNodes(): void {
    if (this.highlightedNodes.length) this.element.replaceChildren(...this.templateNodes);
    this.highlightedNodes = [];
  }

  private cutTextToMatch(): string {
    const highlight = this.element.firstElementChild;
    if (!highlight) return this.text();
    const elementBox = this.element.getBoundingClientRect();
    const highlightBox = highlight.getBoundingClientRect();
    return cutToMatch(this.text(), this.query(), {
      width: this.element.clientWidth,
      contentWidth: this.element.scrollWidth,
      highlightLeft: highlightBox.left - elementBox.left,
      highlightRight: highlightBox.right - elementBox.left,
    });
  }
}
