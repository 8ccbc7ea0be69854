/*
 * Offers a fixed list of periods in a dropdown and reports the chosen one to the parent. The label
 * and the marked choice come from the period in the statistics store, not from the click, so a
 * choice becomes visible only once the store has changed.
 */
import { Component, computed, inject, output } from '@angular/core';
import { SupervisorStatisticsQuery } from '@data/statistics/supervisor-statistics.query';
import { ChoiceMenuComponent } from '@ui-kit/menus/choice-menu.component';
import { DropdownSelectComponent } from '@ui-kit/menus/dropdown-select.component';

/** A period for the service level. `value` is its length in minutes. */
export type ServiceLevelInterval = { name: string; value: number };

/**
 * The names double as menu ids, so they must stay unique. For example, 5 becomes { name: '5 min',
 * value: 5 }.
 */
const intervals = [5, 15, 30, 60].map((value) => ({ name: `${value} min`, value }));
const choices = intervals.map(({ name }) => ({ id: name, label: name }));

/** Lets the user choose the period that the service level is calculated for. */
@Component({
  selector: 'app-service-level-selector',
  imports: [ChoiceMenuComponent, DropdownSelectComponent],
  template: `
    <app-dropdown-select theme="dark" [menu]="choiceMenu.menu()">
      <span>{{ selected() }}</span>
    </app-dropdown-select>
    <app-choice-menu
      #choiceMenu
      [choices]="choices"
      [chosenId]="selected()"
      [width]="120"
      (chosen)="select($event)"
    />
  `,
})
export class ServiceLevelSelectorComponent {
  readonly intervalSelected = output<ServiceLevelInterval>();

  protected readonly choices = choices;
  private readonly period = inject(SupervisorStatisticsQuery).selectSignal(
    (statistics) => statistics.getValue().serviceLevelPeriod,
  );
  protected readonly selected = computed(() => {
    const period = this.period();
    // A period that isn't in the list falls back to the first entry: 20 has no match and shows "5
    // min".
    return (intervals.find(({ value }) => value === period) ?? intervals[0])?.name;
  });

  protected select(name: string): void {
    // The menu reports an id, which is the name, so the interval is looked up again. An unknown id
    // emits nothing.
    const interval = intervals.find((candidate) => candidate.name === name);
    if (interval) this.intervalSelected.emit(interval);
  }
}
