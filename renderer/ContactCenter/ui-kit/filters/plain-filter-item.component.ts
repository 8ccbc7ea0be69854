/*
 * Shows one filter option and reports clicks on it without changing its own state. Data flows from
 * the parent through the inputs into the template, and `selectedChange` is the one way back. The
 * view providers turn off the Material controls' own toggling, so a click can't move the check
 * mark or switch before the parent updates `selected`.
 */
import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, input, output, type Type } from '@angular/core';
import { MAT_CHECKBOX_DEFAULT_OPTIONS, MatCheckbox } from '@angular/material/checkbox';
import { MAT_SLIDE_TOGGLE_DEFAULT_OPTIONS, MatSlideToggle } from '@angular/material/slide-toggle';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import type { TooltipContent, TooltipPosition } from '@ui-kit/tooltip/tooltip.model';
import { PlainFilterLabelComponent } from './plain-filter-label.component';
import type { FilterItemLabel, PlainFilterItemIcon } from './plain-filter.model';

/**
 * An option with a checkbox or switch. A click only emits an event, so the parent component must
 * update `selected`.
 */
@Component({
  selector: 'app-plain-filter-item',
  imports: [
    MatCheckbox,
    MatSlideToggle,
    NgTemplateOutlet,
    PlainFilterLabelComponent,
    TooltipDirective,
  ],
  templateUrl: './plain-filter-item.component.html',
  styleUrl: './plain-filter-item.component.scss',
  viewProviders: [
    { provide: MAT_CHECKBOX_DEFAULT_OPTIONS, useValue: { clickAction: 'noop' } },
    { provide: MAT_SLIDE_TOGGLE_DEFAULT_OPTIONS, useValue: { disableToggleValue: true } },
  ],
})
export class PlainFilterItemComponent {
  readonly id = input.required<string>();
  /**
   * Either one string or a main text with a second line. Reading a required input before the
   * parent has set it throws an error.
   */
  readonly label = input.required<FilterItemLabel>();
  readonly labelStyle = input<'regular' | 'bold'>('regular');
  /**
   * `booleanAttribute` turns a bare attribute into true, and null or the string 'false' into
   * false.
   */
  readonly labelDashed = input(false, { transform: booleanAttribute });
  readonly selected = input(false, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly deleted = input(false, { transform: booleanAttribute });
  readonly deletedLabel = input('');
  readonly tooltip = input<TooltipContent | null>();
  readonly tooltipPosition = input<TooltipPosition>('right');
  readonly hint = input<TooltipContent | null>();
  /**
   * The component class itself, not an instance. It must have an `id` input.
   */
  readonly icon = input<Type<PlainFilterItemIcon>>();
  readonly variant = input<'checkbox' | 'toggle'>('checkbox');
  readonly searchText = input<string>();
  readonly ignoreSearchSub = input(false, { transform: booleanAttribute });

  /** Emits the new value for `selected` when the user clicks the option. */
  readonly selectedChange = output<boolean>();
}
