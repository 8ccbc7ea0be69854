/*
 * Offers call outcomes in a dropdown, either those of the system or those of agents. The store
 * holds both kinds in one list, and items picks one kind by mode and reduces each entry to an id
 * and a name. The label and the icon follow the same mode. The parent owns the selection and gets
 * the ids unchanged.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import {
  isAgentDisposition,
  isSystemDisposition,
  noCallOutcomeDisposition,
} from '@data/dispositions/disposition.model';
import { DispositionsQuery } from '@data/dispositions/dispositions.query';
import { PlainDropdownFilterComponent } from '@ui-kit/filters/plain-dropdown-filter.component';
import { IconHappyComponent, IconMonitorComponent } from '../icons/report-header-icons.component';
import { FilterLoadFailures } from './filter-load-failures';

/**
 * Filters campaign calls by the outcome that the system detected or that the agent selected,
 * depending on `mode`.
 */
@Component({
  selector: 'app-dispositions-filter',
  imports: [IconHappyComponent, IconMonitorComponent, PlainDropdownFilterComponent],
  template: `
    <app-plain-dropdown-filter
      isSearch
      [label]="mode() === 'system' ? 'System disposition' : 'Agent disposition'"
      [popupWidth]="256"
      [ready]="isReady()"
      [items]="items()"
      [selectedIds]="selectedIds()"
      (applied)="applied.emit($event)"
      (cleared)="cleared.emit()"
      (changed)="changed.emit($event)"
    >
      @if (mode() === 'system') {
        <app-icon-monitor />
      } @else {
        <app-icon-happy />
      }
    </app-plain-dropdown-filter>
  `,
})
export class DispositionsFilterComponent {
  readonly mode = input<'system' | 'agent'>('system');
  readonly selectedIds = input<readonly string[]>([]);
  readonly applied = output<string[]>();
  readonly cleared = output();
  readonly changed = output<string[]>();

  private readonly dispositionsQuery = inject(DispositionsQuery);
  /**
   * False until the dispositions are loaded, and also while the store has an error. A system
   * filter and an agent filter that share the query and the FilterLoadFailures instance cause one
   * error toast, not two.
   */
  protected readonly isReady = inject(FilterLoadFailures).watch(this.dispositionsQuery);
  private readonly dispositions = toSignal(this.dispositionsQuery.selectAll(), {
    initialValue: [],
  });
  protected readonly items = computed(() => {
    // The entry for calls without an outcome is added by hand in agent mode. It comes first and is
    // offered even if the store has no agent dispositions.
    const dispositions =
      this.mode() === 'system'
        ? this.dispositions().filter(isSystemDisposition)
        : [noCallOutcomeDisposition, ...this.dispositions().filter(isAgentDisposition)];
    return dispositions.map(({ id, name }) => ({ id, value: name }));
  });
}
