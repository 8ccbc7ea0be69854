/*
 * Gathers the dropdown filters, selectors, action menus and inputs of the UI kit on one page, with
 * the markup in a separate template. The class supplies a fixed list of roles and a handler that
 * reports an id. No choice is stored here, so picking an entry has no lasting effect in this
 * class.
 */
import { Component } from '@angular/core';
import { MatMenuTrigger } from '@angular/material/menu';
import { DropdownFilterComponent } from '@ui-kit/filters/dropdown-filter.component';
import {
  DropdownOptionSelectorComponent,
  type DropdownSelectorOption,
} from '@ui-kit/filters/dropdown-option-selector.component';
import {
  IconArrowLeftRightComponent,
  IconEyeComponent,
  IconInfoComponent,
  IconPencilComponent,
  IconUndoComponent,
} from '@ui-kit/icons/icons.component';
import { ActionMenuItemComponent } from '@ui-kit/menus/action-menu-item.component';
import { DropdownActionsMenuComponent } from '@ui-kit/menus/dropdown-actions-menu.component';
import { DropdownInputComponent } from '@ui-kit/menus/dropdown-input.component';
import { DropdownMenuComponent } from '@ui-kit/menus/dropdown-menu.component';
import { DropdownSectionComponent } from '@ui-kit/menus/dropdown-section.component';
import { DropdownSelectComponent } from '@ui-kit/menus/dropdown-select.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { DemoMenuComponent } from './demo-menu.component';

/**
 * Shared by the two disabled roles below, so both give the same reason.
 */
const tooltip = 'Insufficient permissions to select this role';

@Component({
  selector: 'app-dropdown-demo',
  imports: [
    ActionMenuItemComponent,
    DemoMenuComponent,
    DropdownActionsMenuComponent,
    DropdownFilterComponent,
    DropdownInputComponent,
    DropdownMenuComponent,
    DropdownOptionSelectorComponent,
    DropdownSectionComponent,
    DropdownSelectComponent,
    IconArrowLeftRightComponent,
    IconEyeComponent,
    IconInfoComponent,
    IconPencilComponent,
    IconUndoComponent,
    MatMenuTrigger,
    TooltipDirective,
  ],
  templateUrl: './dropdown-demo.component.html',
  styles: `
    app-dropdown-input {
      width: 240px;
    }
  `,
})
export class DropdownDemoComponent {
  /**
   * Mixes the kinds of entries a selector has to handle: enabled, disabled with a tooltip, a
   * delimiter, and a label too long for a narrow list. The delimiter has neither id nor label, so
   * code that goes through the list can't rely on them.
   */
  protected readonly roles: DropdownSelectorOption[] = [
    { id: 'admin', label: 'Administrator', disabled: true, tooltip },
    { id: 'manager', label: 'Manager' },
    { id: 'agent', label: 'Agent' },
    { isDelimiter: true },
    { id: 'custom_1', label: 'Custom Role 1', disabled: true, tooltip },
    { id: 'custom_2', label: 'Custom Role 2 with a very long name 1298379127 1283792837' },
  ];

  /**
   * Takes the id rather than the label, so 'manager' gives "selected = manager".
   */
  protected show(id: string): void {
    // The alert blocks the page until it is closed.
    alert(`selected = ${id}`);
  }
}
