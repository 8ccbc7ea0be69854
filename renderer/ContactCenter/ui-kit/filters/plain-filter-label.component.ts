/*
 * Draws the text of an option together with its icon, info hint, deletion mark and search
 * highlight. A label arrives as a string or as two lines, and `texts` turns both forms into one
 * shape for the template. The host classes `selected` and `disabled` follow the inputs of the same
 * name.
 */
import { NgComponentOutlet } from '@angular/common';
import { booleanAttribute, Component, computed, input, type Type } from '@angular/core';
import { DeletedIconComponent } from '@ui-kit/badges/deleted-icon.component';
import { IconInfoComponent } from '@ui-kit/icons/icons.component';
import { SearchHighlightDirective } from '@ui-kit/search/search-highlight.directive';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import type { TooltipContent } from '@ui-kit/tooltip/tooltip.model';
import type { FilterItemLabel, PlainFilterItemIcon } from './plain-filter.model';

/**
 * The maximum length of the label's second line, in characters. The line can list thousands of
 * names, and measuring all of them would be slow.
 */
const longestSub = 500;

@Component({
  selector: 'app-plain-filter-label',
  imports: [
    CutTextDirective,
    DeletedIconComponent,
    IconInfoComponent,
    NgComponentOutlet,
    SearchHighlightDirective,
    TooltipDirective,
  ],
  templateUrl: './plain-filter-label.component.html',
  styleUrl: './plain-filter-label.component.scss',
  host: { '[class.selected]': 'selected()', '[class.disabled]': 'disabled()' },
})
export class PlainFilterLabelComponent {
  readonly id = input.required<string>();
  readonly label = input.required<FilterItemLabel>();
  readonly labelStyle = input<'regular' | 'bold'>('regular');
  /** Whether the label has a dashed underline, which indicates a tooltip. */
  readonly labelDashed = input(false, { transform: booleanAttribute });
  readonly selected = input(false, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly deleted = input(false, { transform: booleanAttribute });
  readonly deletedLabel = input<string>();
  readonly hint = input<TooltipContent | null>();
  readonly icon = input<Type<PlainFilterItemIcon>>();
  readonly searchText = input<string>();
  readonly ignoreSearchSub = input(false, { transform: booleanAttribute });

  /**
   * Recomputed only when `label` changes, so repeated reads by the template don't cut the text
   * again.
   */
  protected readonly texts = computed(() => {
    const label = this.label();
    // An empty `sub` stands for a label without a second line.
    if (typeof label === 'string') return { main: label, sub: '' };
    // A `sub` of 1200 characters is cut to its first 500, and one of 40 stays whole. The spread
    // makes a new object, so the caller's label keeps its full text.
    return { ...label, sub: label.sub.slice(0, longestSub) };
  });
}
