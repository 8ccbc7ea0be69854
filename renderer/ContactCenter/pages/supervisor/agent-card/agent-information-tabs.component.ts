/*
 * Translates between the tab ids that the parent uses and the positions that the tab list uses. A
 * chosen position leaves through `tabChanged` as an id, and `selected` follows once the parent
 * passes that id back as `activeTab`.
 */
import { Component, computed, input, output } from '@angular/core';
import { TabListComponent } from '@ui-kit/tabs/tab-list.component';

export type AgentInformationTab = 'campaigns' | 'groups' | 'numbers';

/**
 * The order defines the positions in both directions: 'groups' is selected as 1, and `toTab(1)`
 * returns 'groups'.
 */
const tabs: readonly { id: AgentInformationTab; label: string }[] = [
  { id: 'campaigns', label: 'Campaigns' },
  { id: 'groups', label: 'Workgroups' },
  { id: 'numbers', label: 'Numbers' },
];

@Component({
  selector: 'app-agent-information-tabs',
  imports: [TabListComponent],
  template: `
    <app-tab-list
      [tabs]="tabs()"
      [selected]="selected()"
      (tabSelected)="tabChanged.emit(toTab($event))"
    />
  `,
  styles: `
    // Narrower tabs, so that all three fit into the card.
    app-tab-list {
      --tab-list-x-padding: 0px;
      --tab-list-gap: 2px;
      --tab-x-padding: 6px;
    }
  `,
})
export class AgentInformationTabsComponent {
  readonly activeTab = input<AgentInformationTab>('campaigns');
  /** The number of entries in each tab. Undefined if the entries are loading or failed to load. */
  readonly counts = input.required<Record<AgentInformationTab, number | undefined>>();
  readonly tabChanged = output<AgentInformationTab>();

  protected readonly tabs = computed(() =>
    tabs.map((tab) => ({
      ...tab,
      contentId: `${tab.id}__content`,
      count: this.counts()[tab.id],
    })),
  );
  /**
   * `findIndex` returns -1 for an unknown id, which `Math.max` turns into 0, the first tab.
   */
  protected readonly selected = computed(() =>
    Math.max(
      0,
      tabs.findIndex(({ id }) => id === this.activeTab()),
    ),
  );

  /**
   * A position outside the list, such as 3, falls back to 'campaigns'.
   */
  protected toTab(index: number): AgentInformationTab {
    return tabs[index]?.id ?? 'campaigns';
  }
}
