/*
 * Supplies the data for a page of dropdowns and option menus. The menu options and the displayed
 * value share one signal: running an option's action replaces its text.
 */
import { Component, signal } from '@angular/core';
import { IconPencilComponent } from '@ui-kit/icons/icons.component';
import { DropdownInputComponent } from '@ui-kit/menus/dropdown-input.component';
import { DropdownSelectComponent } from '@ui-kit/menus/dropdown-select.component';
import { OptionsMenuComponent, type OptionsMenuOption } from '@ui-kit/menus/options-menu.component';
import { DemoMenuComponent } from './demo-menu.component';

@Component({
  selector: 'app-menus-demo',
  imports: [
    DemoMenuComponent,
    DropdownInputComponent,
    DropdownSelectComponent,
    OptionsMenuComponent,
  ],
  templateUrl: './menus-demo.component.html',
  styles: `
    app-dropdown-input {
      width: 220px;
    }
    .demo-panel {
      position: relative;
      min-height: 72px;
    }
    .narrow {
      max-width: 160px;
    }
  `,
})
export class MenusDemoComponent {
  protected readonly themes = ['light', 'dark'] as const;
  protected readonly value = signal('Second Option');
  /**
   * Rename turns 'Second Option' into 'Renamed'. The arrow functions keep this bound to the
   * component when a menu calls them later. The icon is handed over as a class, so
   * IconPencilComponent isn't needed in the component's imports.
   */
  protected readonly options: OptionsMenuOption[] = [
    { label: 'Rename', icon: IconPencilComponent, action: () => this.value.set('Renamed') },
    { label: 'Delete', disabled: true, action: () => this.value.set('Deleted') },
  ];
}
