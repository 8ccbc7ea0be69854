/*
 * Provides the inputs for a demo of tooltips and hover menus. Lists of variants and positions let
 * the template show them side by side, and two signals hold the switches that change while the
 * page is open.
 */
import { Component, signal } from '@angular/core';
import { MatMenu, MatMenuTrigger } from '@angular/material/menu';
import { WarningMarkButtonComponent } from '@ui-kit/buttons/warning-mark-button.component';
import {
  DropdownHoverDirective,
  DropdownHoverHostDirective,
} from '@ui-kit/directives/dropdown-hover.directive';
import { escapeHtml } from '@ui-kit/markup/escape-html.model';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import type {
  TooltipContent,
  TooltipPosition,
  TooltipVariant,
} from '@ui-kit/tooltip/tooltip.model';

@Component({
  selector: 'app-tooltips-demo',
  imports: [
    DropdownHoverDirective,
    DropdownHoverHostDirective,
    MatMenu,
    MatMenuTrigger,
    TooltipDirective,
    WarningMarkButtonComponent,
  ],
  templateUrl: './tooltips-demo.component.html',
  styleUrl: './tooltips-demo.component.scss',
})
export class TooltipsDemoComponent {
  protected readonly variants: TooltipVariant[] = [
    'default',
    'info',
    'secondary',
    'hint',
    'warning',
    'error',
  ];
  protected readonly positions: TooltipPosition[] = ['top', 'right', 'bottom', 'left'];
  /**
   * Fills the title, body, note and options together, to show a tooltip with its parts combined.
   * The `<b>` in the body is meant as markup.
   */
  protected readonly content: TooltipContent = {
    title: 'Do not disturb',
    body: 'Calls go to <b>voicemail</b> until the agent is back.',
    note: 'Set by the agent',
    options: {
      subText: 'Opens in browser',
      showBrowserIcon: true,
      iconColor: 'warn-130',
      iconText: 'Status property',
    },
  };
  /**
   * Stands for text that comes from outside. Escaping turns `<`, `>`, `&` and quotes into
   * entities, so the tooltip shows the characters of the `img` tag and does not create an image.
   */
  protected readonly fromOutside = escapeHtml('<img src=x> & "friends"');
  protected readonly isMoved = signal(false);
  protected readonly isShown = signal(false);
}
