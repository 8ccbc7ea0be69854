/*
 * Fills the place of an empty list or table with a picture, a title, a description and possibly a
 * button. The variant selects a pair of default texts, and each custom text replaces its default
 * separately. The component changes no data itself: a click on the button only emits an output to
 * the parent.
 */
import { booleanAttribute, Component, computed, input, output } from '@angular/core';

export type EmptyResultsVariant = 'default' | 'search';

/**
 * The `Record` type makes the compiler demand both texts for every variant, so a new variant can't
 * be left without them.
 */
const texts: Record<EmptyResultsVariant, { title: string; description: string }> = {
  default: {
    title: 'No results found',
    description: 'Adjust filters, reset them, or change time period to view matching entries',
  },
  search: {
    title: 'No matching entries',
    description: 'Adjust filters, change time period, or try a different search query',
  },
};

/** A picture with a short text and an optional button, shown instead of an empty list or table. */
@Component({
  selector: 'app-empty-results',
  template: `
    <img src="assets/images/art/no-results.png" alt="" width="290" height="179" />
    <div class="texts">
      <h3>{{ customTitle() || variantTexts().title }}</h3>
      <p>{{ customDescription() || variantTexts().description }}</p>
      @if (showAction()) {
        <button type="button" class="secondary" (click)="actionApplied.emit()">
          {{ customActionLabel() || 'Reset' }}
        </button>
      }
    </div>
  `,
  styleUrl: './empty-results.component.scss',
})
export class EmptyResultsComponent {
  readonly variant = input<EmptyResultsVariant>('default');
  readonly customTitle = input<string>();
  readonly customDescription = input<string>();
  readonly customActionLabel = input<string>();
  /**
   * The bare attribute `showAction` is enough, because `booleanAttribute` turns its empty string
   * into true.
   */
  readonly showAction = input(false, { transform: booleanAttribute });
  readonly actionApplied = output();

  protected readonly variantTexts = computed(() => texts[this.variant()]);
}
