/*
 * Prepares tabs, menu options and style variants for a demo of the tab list. The `tabs` array is
 * built once from `names`, and the position of a name decides whether it gets a count, a disabled
 * state or icons. The `selected` signal is the state that the menu actions write to.
 */
import { Component, signal } from '@angular/core';
import { RoundButtonComponent } from '@ui-kit/buttons/round-button.component';
import {
  IconDownloadComponent,
  IconMoreComponent,
  IconPencilComponent,
  IconPhoneComponent,
  IconPlusComponent,
  IconWarningComponent,
} from '@ui-kit/icons/icons.component';
import type { OptionsMenuOption } from '@ui-kit/menus/options-menu.component';
import { TabListComponent } from '@ui-kit/tabs/tab-list.component';
import type { TabListTab } from '@ui-kit/tabs/tab-list.model';

const names = ['Recent', 'Unanswered', 'Clients', 'Colleagues', 'Voicemails', 'Campaign calls'];

@Component({
  selector: 'app-tabs-demo',
  imports: [IconMoreComponent, RoundButtonComponent, TabListComponent],
  templateUrl: './tabs-demo.component.html',
  styles: `
    .demo-panel {
      align-items: stretch;
    }
    .narrow {
      max-width: 360px;
    }
  `,
})
export class TabsDemoComponent {
  /**
   * Holds a position and not a tab id, so reordering `names` changes which tab a given value
   * means.
   */
  protected readonly selected = signal(0);
  protected readonly loading = signal(false);
  protected readonly sizes = [24, 32, 40, 48] as const;
  protected readonly options: OptionsMenuOption[] = [
    { label: 'Add client', icon: IconPlusComponent, action: () => this.selected.set(0) },
    { label: 'Import clients', icon: IconDownloadComponent, action: () => this.selected.set(1) },
    {
      label: 'Export clients',
      disabled: true,
      tooltip: 'There are no clients yet',
      // The option is disabled, and its target, index 2, is also the position of the disabled
      // 'Clients' tab.
      action: () => this.selected.set(2),
    },
  ];
  protected readonly variants = [
    { variant: 'bordered', theme: 'light' },
    { variant: 'solid', theme: 'light' },
    { variant: 'solid', theme: 'dark' },
  ] as const;
  /**
   * The labels double as ids and must stay unique. 'Recent' gets the count 0 and 'Unanswered' 12,
   * while the others get null, so a zero count can be compared with no count. Index 3,
   * 'Colleagues', carries one icon for each icon variant shown here, starting with an icon that
   * sets no variant.
   */
  protected readonly tabs: TabListTab[] = names.map((label, index) => ({
    id: label,
    label,
    contentId: 'tab-content',
    count: index < 2 ? index * 12 : null,
    disabled: index === 2,
    tooltip: `${label} of the last 7 days`,
    tooltipForDisabled: 'There are no clients yet',
    icons:
      index === 3
        ? [
            { id: 'plain', icon: IconPhoneComponent },
            { id: 'bordered', icon: IconPencilComponent, variant: 'bordered' },
            {
              id: 'filled',
              icon: IconPencilComponent,
              variant: 'filled',
              inputs: { type: 'filled' },
            },
            {
              id: 'emphasized',
              icon: IconWarningComponent,
              variant: 'emphasized',
              inputs: { type: 'filled' },
            },
          ]
        : undefined,
  }));
}
