/*
 * Shows a user filter and two workgroup filters on sample data. A selection goes down through the
 * selected input and comes back through the changed event into a signal. The groups come from a
 * stub of the API whose getAll resolves to the demo groups, so no request is made.
 */
import { Component, signal } from '@angular/core';
import { UsersGroupsApiService } from '@data/users-groups/users-groups-api.service';
import { UsersGroupsQuery } from '@data/users-groups/users-groups.query';
import { UsersGroupsStateStore } from '@data/users-groups/users-groups-state.store';
import { WorkgroupsFilterComponent } from '@data/users-groups/workgroups-filter.component';
import type { WorkgroupsSelection } from '@data/users-groups/workgroups-selection.model';
import { UserFilterComponent } from '@data/people/user-filter.component';
import type { UserFilterSelection } from '@data/people/user-filter.model';
import { demoDirectory, demoGroups } from '../demo-directory';

/**
 * The query and the store are provided here, so this demo has its own instances and doesn't fill a
 * store used elsewhere.
 */
@Component({
  selector: 'app-employee-filter-demo',
  imports: [UserFilterComponent, WorkgroupsFilterComponent],
  template: `
    <h2>Employees and workgroups</h2>
    <div class="demo-panel light">
      <app-user-filter
        showDeleted
        showAnyPhoneOption
        showGvmOption
        gvmDesc="Messages that were left for nobody in particular"
        [selected]="employees()"
        (changed)="employees.set($event)"
      />
      <app-workgroups-filter
        isFullView
        showDirectCallsOption
        [selected]="workgroups()"
        (changed)="workgroups.set($event)"
      />
      <app-workgroups-filter showDirectCallsOption [selected]="workgroups()" />
    </div>
  `,
  providers: [
    demoDirectory,
    UsersGroupsQuery,
    UsersGroupsStateStore,
    { provide: UsersGroupsApiService, useValue: { getAll: async () => demoGroups } },
  ],
})
export class EmployeeFilterDemoComponent {
  protected readonly employees = signal<UserFilterSelection>({ guids: [] });
  /**
   * Shared by both workgroup filters. Just the full view writes to it, and the other one follows.
   */
  protected readonly workgroups = signal<WorkgroupsSelection>({ guids: [] });
}
