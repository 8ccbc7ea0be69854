/*
 * Displays a number and hands the agent's choice about the do-not-call list back to the parent.
 * The choice is held in the two-way doNotCall model: a change of the checkbox goes through
 * changeDoNotCall, which sets the model and thereby notifies a parent that has bound it.
 */
import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, input, model, viewChild } from '@angular/core';
import { MatCheckbox, type MatCheckboxChange } from '@angular/material/checkbox';
import { MatMenu, MatMenuContent, MatMenuTrigger } from '@angular/material/menu';
import { IconMoreHorizontalComponent } from '@ui-kit/icons/icons.component';
import { PopupBodyDirective } from '@ui-kit/popup/popup-body.directive';
import { SearchHighlightDirective } from '@ui-kit/search/search-highlight.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { IconBrickComponent } from './icon-brick.component';

/** A phone number with a menu that lets the agent put it on the do-not-call list. */
@Component({
  selector: 'app-webphone-number',
  imports: [
    IconBrickComponent,
    IconMoreHorizontalComponent,
    MatCheckbox,
    MatMenu,
    MatMenuContent,
    MatMenuTrigger,
    NgTemplateOutlet,
    PopupBodyDirective,
    SearchHighlightDirective,
    TooltipDirective,
  ],
  templateUrl: './webphone-number.component.html',
  styleUrl: './webphone-number.component.scss',
})
export class WebphoneNumberComponent {
  /** The formatted number. */
  readonly text = input<string | null>();
  readonly searchText = input<string | null>();
  /** Shows only the number, without the menu. */
  readonly disabled = input.required({ transform: booleanAttribute });
  readonly doNotCall = model.required<boolean>();

  /**
   * Undefined while no checkbox is rendered, so its users must allow for that.
   */
  protected readonly checkbox = viewChild(MatCheckbox);

  /**
   * Takes the value from the event instead of inverting doNotCall, so that the model matches what
   * the checkbox shows.
   */
  protected changeDoNotCall({ checked }: MatCheckboxChange): void {
    this.doNotCall.set(checked);
  }
}
