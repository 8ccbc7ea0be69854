/*
 * Holds the status menu that a trigger button opens, and reports the picked status as a string
 * through `chosen`. It does not filter, sort or save anything itself: the parent passes a finished
 * list and handles the choice.
 */
import { booleanAttribute, Component, input, output, viewChild } from '@angular/core';
import { MatMenu, MatMenuContent, MatMenuItem } from '@angular/material/menu';
import { ScrollableContainerComponent } from '@ui-kit/scroll/scrollable-container.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import type { TooltipContent } from '@ui-kit/tooltip/tooltip.model';
import { type MainStatus, presenceDescription } from '../main-status.model';
import { StatusBadgeComponent } from '../status-badge.component';

/** A menu for choosing a status. Pass its `menu` to the `matMenuTriggerFor` of a button. */
@Component({
  selector: 'app-status-selector-menu',
  imports: [
    MatMenu,
    MatMenuContent,
    MatMenuItem,
    ScrollableContainerComponent,
    StatusBadgeComponent,
    TooltipDirective,
  ],
  templateUrl: './status-selector-menu.component.html',
  styleUrl: './status-selector-menu.component.scss',
})
export class StatusSelectorMenuComponent {
  readonly activeId = input.required<string>();
  readonly visibleList = input.required<readonly MainStatus[]>();
  readonly header = input<string>();
  readonly optionsDisabled = input(false, { transform: booleanAttribute });
  readonly dark = input(false, { transform: booleanAttribute });
  readonly chosen = output<string>();

  /**
   * The query is resolved once the component's view exists; reading it earlier throws, because it
   * is required.
   */
  readonly menu = viewChild.required(MatMenu);

  /**
   * Builds the tooltip of a status: the name in capitals as the title, and a text that depends
   * only on the presence. Custom statuses with the same presence therefore share the same body.
   */
  protected describe({ name, systemPresence }: MainStatus): TooltipContent {
    return { title: name.toUpperCase(), body: presenceDescription(systemPresence) };
  }
}
