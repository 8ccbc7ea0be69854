import { Component, computed, input } from '@angular/core';
import { splitLinks } from '@core/utils/text-utils.model';
import { escapeHtml } from '@ui-kit/markup/escape-html.model';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';

/** Shows text and turns the URLs in it into links. */
@Component({
  selector: '[app-text-links]',
  imports: [TooltipDirective],
  template: `
    @for (piece of pieces(); track $index) {
      @if (piece.link) {
        <a
          class="link"
          target="_blank"
          rel="noopener noreferrer"
          [href]="piece.value"
          [appTooltip]="escapeHtml(piece.value)"
          >{{ shorten(piece.value) }}</a
        >
      } @else {
        <ng-container>{{ piece.value }}</ng-container>
      }
    }
  `,
  styleUrl: './text-links.component.scss',
  host: { '[class]': 'theme()' },
})
export class TextLinksComponent {
  readonly text = input.required<string>();
  /** The maximum length of a link in characters. Longer URLs are shortened in the middle. */
  readonly linkMaxLength = input(45);
  /** The number of characters kept after the ellipsis. */
  readonly linkLastCountSymbols = input(15);
  readonly theme = input<'light' | 'dark'>('light');

  protected readonly pieces = computed(() => splitLinks(this.text()));
  protected readonly escapeHtml = escapeHtml;

  protected shorten(address: string): string {
    const maxLength = this.linkMaxLength();
    if (address.length <= maxLength) return address;
    const endLength = this.linkLastCountSymbols();
    const beginningLength = maxLength - endLength - 1;
    return `${address.slice(0, beginningLength)}…${address.slice(-endLength)}`;
  }
}
