/*
 * Combines the Material menu with the hover directives and router links, and passes the data of
 * one entry to its template. It holds no state besides this input.
 */
import { Component, input } from '@angular/core';
import { MatMenu, MatMenuContent, MatMenuItem, MatMenuTrigger } from '@angular/material/menu';
import { RouterLink, RouterLinkActive } from '@angular/router';
import {
  DropdownHoverDirective,
  DropdownHoverHostDirective,
} from '@ui-kit/directives/dropdown-hover.directive';
import { IconChevronDownComponent, IconSandClockComponent } from '@ui-kit/icons/icons.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { HeaderLabelComponent } from './header-label.component';
import type { HeaderEntry } from './header-menu.model';

/** An entry of the main menu that opens a submenu, on click or on hover. */
@Component({
  selector: 'app-header-menu-item',
  imports: [
    DropdownHoverDirective,
    DropdownHoverHostDirective,
    HeaderLabelComponent,
    IconChevronDownComponent,
    IconSandClockComponent,
    MatMenu,
    MatMenuContent,
    MatMenuItem,
    MatMenuTrigger,
    RouterLink,
    RouterLinkActive,
    TooltipDirective,
  ],
  templateUrl: './header-menu-item.component.html',
  styleUrls: ['./header-entry.scss', './header-menu-item.component.scss'],
})
export class HeaderMenuItemComponent {
  /**
   * `HeaderMenuComponent` uses this component only for entries that have `rows`, although the type
   * leaves them optional. When the menu is recalculated, a new object arrives here, but the
   * component itself survives because the entries are tracked by label.
   */
  readonly entry = input.required<HeaderEntry>();
}
