import { NgComponentOutlet } from '@angular/common';
import { booleanAttribute, Component, input, type Type } from '@angular/core';
import {
  MatMenu,
  MatMenuContent,
  MatMenuItem,
  MatMenuTrigger,
  type MenuPositionX,
  type MenuPositionY,
} from '@angular/material/menu';
import { IconMoreComponent } from '@ui-kit/icons/icons.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import type { TooltipContent } from '@ui-kit/tooltip/tooltip.model';
import { DropdownMenuComponent } from './dropdown-menu.component';
import { DropdownSectionComponent } from './dropdown-section.component';

export type OptionsMenuOption = {
  /** Must be unique within the menu. */
  label: string;
  icon?: Type<unknown>;
  action: () => void;
  disabled?: boolean;
  /** Whether there is a divider above the option. */
  startsGroup?: boolean;
  /** The tooltip appears even if the option is disabled. */
  tooltip?: TooltipContent | null;
  testId?: string;
};

/**
 * A round button with three dots that opens a menu with more actions. By default, the button is in
 * the upper right corner of its container. To change this, set `--options-button-position` to
 * `static`.
 */
@Component({
  selector: 'app-options-menu',
  imports: [
    DropdownMenuComponent,
    DropdownSectionComponent,
    IconMoreComponent,
    MatMenu,
    MatMenuContent,
    MatMenuItem,
    MatMenuTrigger,
    NgComponentOutlet,
    TooltipDirective,
  ],
  templateUrl: './options-menu.component.html',
  styleUrl: './options-menu.component.scss',
})
export class OptionsMenuComponent {
  readonly options = input<readonly OptionsMenuOption[]>([]);
  readonly xPosition = input<MenuPositionX>('before');
  readonly yPosition = input<MenuPositionY>('below');
  readonly dark = input(false, { transform: booleanAttribute });
  readonly includeButton = input(false, { transform: booleanAttribute });
  readonly buttonPosition = input<'right' | 'left'>('right');
}
